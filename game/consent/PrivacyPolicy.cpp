/*
 * Opens the two legal pages from the configured links, and checks such a link by asking its
 * server. The display methods, which the debug buttons call too, take the address from the
 * configuration and pass it to the link opener. Validation runs as a routine and leaves its
 * verdict in the link's own fields.
 */
#include "game/consent/PrivacyPolicy.hpp"

#include "engine/data/Format.hpp"
#include "services/http/Http.hpp"
#include "services/links/LinkOpener.hpp"

namespace PellucorGames::PrivacyPolicyModule {

using MessageType = HtmlUrl::MessageType;

ENUMERATION(MessageType, None, Info, Warning, Error)
RECORD(HtmlUrl, valid, message, type, url)
FIELDS(PrivacyPolicyConfig, privacyPolicyURL, termsAndConditionsURL)

std::string PrivacyPolicy::PrivacyPolicyURL() { return Config() ? Config()->privacyPolicyURL.url : ""; }
std::string PrivacyPolicy::TermsAndConditionsURL() { return Config() ? Config()->termsAndConditionsURL.url : ""; }
void PrivacyPolicy::DisplayPrivacyPolicy() { LinkOpener::Instance().OpenLink(PrivacyPolicyURL()); }
void PrivacyPolicy::DisplayTermsAndConditions() { LinkOpener::Instance().OpenLink(TermsAndConditionsURL()); }

void PrivacyPolicyDebugger::InitializeOptionalParameters() {
  AddOptionalButton("DisplayPrivacyPolicy", PrivacyPolicy::DisplayPrivacyPolicy);
  AddOptionalButton("DisplayTermsAndConditions", PrivacyPolicy::DisplayTermsAndConditions);
}

Routine PrivacyPolicyConfig::Validate(HtmlUrl PrivacyPolicyConfig::*setting) {
  auto& link = this->*setting;
  auto conclude = [&link](bool isValid, const std::string& message) {
    link.valid = isValid;
    link.type = isValid ? MessageType::Info : MessageType::Error;
    link.message = message;
  };
  conclude(false, "Validating...");
  // The call above has just set Error. A check still running is no failure, so the type goes back
  // to Info while valid stays false.
  link.type = MessageType::Info;
  link.url = Trim(link.url);
  if (link.url.empty()) co_return conclude(false, "Invalid URL! URL cannot be empty!");
  if (!link.url.starts_with("https://")) co_return conclude(false, "Invalid URL! URL must start with 'https://'");
  auto request = Http::Instance().Head(link.url, "text/html");
  co_await Until{[request] { return request.IsDone(); }};
  try {
    auto answer = request.Result();
    if (answer.mediaType.empty()) throw BadFormat("the answer has no Content-Type");
    // The media type is judged before the status: a 404 with an html error page reports its
    // status, but a 404 with a JSON body reports the wrong file type.
    if (answer.mediaType != "text/html") conclude(false, "Invalid URL! URL must return a html file!");
    else if (answer.status < 200 || answer.status > 299)
      conclude(false, "Invalid URL. Request responded with status code: " + answer.StatusName());
    else conclude(true, "Valid URL!");
  } catch (const std::exception& fault) {
    conclude(false, std::string("Invalid URL. Exception: ") + fault.what());
  }
}

}  // namespace PellucorGames::PrivacyPolicyModule
