/*
 * Decodes consent strings, looks up the regulation area and validates a policy address. The
 * decoding tests call the parsers directly. The other two first store an answer under its address
 * in the shared Http instance, start the request and run the engine for 0.2 seconds, so that the
 * work can finish before the result is read.
 */
#include "game/consent/ConsentStrings.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/consent/RegulationLookup.hpp"
#include "services/http/Http.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::DataUsageConsentModule;
using PellucorGames::PrivacyPolicyModule::HtmlUrl;
using PellucorGames::PrivacyPolicyModule::PrivacyPolicyConfig;

namespace {

constexpr const char *OneByOne = "CP1R2oAP1R2oAAFABBENAwEgAKAAAEAAAAAAAEkiAA4CAAA",
                     *InRanges = "CP1R2oAP1R2oAAFABBENAwEgAP_AAELAAAAAGQQAYAAgZABecAMABQANAF5gAA";

TEST(ConsentStrings, TellWhatIsAllowed) {
  auto consents = TcfConsents::Decode(OneByOne);
  EXPECT_EQ(consents.PurposeConsents.Ids(), (List<int>{1, 3}));
  EXPECT_EQ(consents.PurposeLegitimateInterests.Ids(), (List<int>{2}));
  EXPECT_EQ(consents.VendorConsents.Ids(), (List<int>{2, 5, 9}));
  EXPECT_EQ(consents.VendorLegitimateInterests.Ids(), (List<int>{7}));
  // What follows the dot must not disturb the decoding of the part before it.
  consents = TcfConsents::Decode(std::string(InRanges) + ".more");
  EXPECT_EQ(consents.VendorConsents.Ids().Count(), 800);
  EXPECT_EQ(consents.VendorLegitimateInterests.Ids(), (List<int>{10, 52, 755}));
  EXPECT_FALSE(consents.VendorConsents.Contains(801) || consents.VendorConsents.Contains(-1));
}

TEST(ConsentStrings, CutAndForeignOnesAreRefused) {
  std::string whole = InRanges;
  // Each cut from the empty string up to 49 characters has to throw, not give a shorter list of
  // consents.
  for (size_t length = 0; length < 50; ++length)
    EXPECT_THROW(TcfConsents::Decode(whole.substr(0, length)), BadFormat) << length;
  EXPECT_THROW(TcfConsents::Decode("B" + whole.substr(1)), BadFormat);
  // One character is exchanged and the length stays the same, so the refusal can only come from
  // the "+".
  EXPECT_THROW(TcfConsents::Decode(whole.substr(0, 30) + "+" + whole.substr(31)), BadFormat);
}

struct AcCase {
  const char* text;
  List<uint64_t> granted;
  List<std::string> disclosed;
  bool fits = true;
};
TEST(ConsentStrings, AdditionalProviders) {
  // "2~1.35~dv.9.21" grants 1 and 35 and discloses 9 and 21. A text that begins with 1 is accepted
  // but grants nothing. The "a" is dropped, 7.7 gives a single 7, "dv." gives one empty id, and a
  // last part without "dv" discloses nothing. One part or four are refused.
  for (auto& one : {AcCase{"2~1.35~dv.9.21", {1, 35}, {"9", "21"}}, AcCase{"1~1.35", {}, {}},
                    AcCase{"2~dv.9", {}, {"9"}}, AcCase{"2~a.7~dv.", {7}, {""}}, AcCase{"1~2~3~4", {}, {}, false},
                    AcCase{"2", {}, {}, false}, AcCase{"2~7.7~x", {7}, {}}}) {
    AdditionalConsents consents;
    EXPECT_EQ(AdditionalConsents::TryParse(one.text, consents), one.fits) << one.text;
    if (!one.fits) continue;
    EXPECT_EQ(consents.granted, one.granted) << one.text;
    EXPECT_EQ(consents.disclosedIds, one.disclosed) << one.text;
  }
}

class Lookup : public HttpRegulationLookupService {
 public:
  Lookup() { host = "https://area.example.com"; }
};

TEST(RegulationLookup, EveryFailureIsSafe) {
  Ref<Lookup> lookup;
  // Makes a new service for each answer, so no earlier result is reused. The second GetResultAsync
  // must be done at once and leave the count of calls as it was. The service is kept outside the
  // lambda so that HasFailed can be asked afterwards.
  auto ask = [&](const char* body, int status = 200) {
    Http::Instance().answers["https://area.example.com/api/v1/user-lookup"] = {status, body, ""};
    lookup = New<Lookup>();
    auto answer = lookup->GetResultAsync();
    Engine::Run(0.2f);
    auto requests = Http::Instance().Calls().Count();
    EXPECT_TRUE(lookup->GetResultAsync().IsDone());
    EXPECT_EQ(Http::Instance().Calls().Count(), requests) << "asked twice";
    return answer.Result();
  };
  EXPECT_EQ(ask(R"({"identifier":"gdpr","country":"TR"})"), Area::EuropeEconomicArea);
  EXPECT_EQ(ask(R"({"identifier":"ccpa"})"), Area::California);
  // The identifier is compared with its case, and an unknown or absent one gives Area::Safe.
  for (auto body : {R"({"identifier":"GDPR"})", "{}"}) EXPECT_EQ(ask(body), Area::Safe) << body;
  ExpectLog("Error while fetching data regulation");
  AllowLog("");
  for (auto body : {"{", "null", ""}) EXPECT_TRUE(ask(body) == Area::Safe && lookup->HasFailed()) << body;
  EXPECT_EQ(ask(R"({"identifier":"gdpr"})", 500), Area::Safe);
  StandIn::SetModes("Http=Throwing");
  EXPECT_EQ(ask("{}"), Area::Safe);
}

struct PageCase {
  const char* url;
  HttpAnswer answer;
  const char* message;
};
TEST(PrivacyPolicy, ValidationAsksThePage) {
  for (auto& one :
       {PageCase{" https://a.b ", {200, "", "text/html"}, "Valid URL!"},
        PageCase{"  ", {}, "Invalid URL! URL cannot be empty!"},
        PageCase{"http://a.b/https://", {}, "Invalid URL! URL must start with 'https://'"},
        PageCase{"https://a.b", {200, "", "image/png"}, "Invalid URL! URL must return a html file!"},
        PageCase{"https://a.b", {200, "", ""}, "Invalid URL. Exception: the answer has no Content-Type"},
        PageCase{"https://a.b", {404, "", "text/html"}, "Invalid URL. Request responded with status code: NotFound"}}) {
    Http::Instance().answers["https://a.b"] = one.answer;
    auto config = New<PrivacyPolicyConfig>();
    config->privacyPolicyURL.url = one.url;
    Routines::Start(config->Validate(&PrivacyPolicyConfig::privacyPolicyURL));
    Engine::Run(0.2f);
    EXPECT_EQ(config->privacyPolicyURL.message, one.message);
    EXPECT_EQ(config->privacyPolicyURL.valid, one.message == std::string("Valid URL!"));
  }
}

}  // namespace
