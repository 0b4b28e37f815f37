/*
 * Plays the consent platform around one stored answer, accept or deny. The consent strings and the
 * list of services are derived from that answer whenever they are asked for, so they cannot drift
 * apart. ShowCard puts the question to the player, Choose stores the reply, and Update tells the
 * subscriber.
 */
#include "services/usercentrics/Usercentrics.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Widgets.hpp"
#include "services/StandInData.hpp"

ENUMERATION(CmpVariant, Default, CCPA, TCF)
RECORD(UsercentricsServiceConsent, templateId, status)
RECORD(UsercentricsAndroidOptions, disableSystemBackButton, statusBarColor, windowFullscreen)
RECORD(UsercentricsOptions, defaultLanguage, version, networkMode, debugMode, consentMediation, timeoutMillis,
       initTimeoutMillis, android)
RECORD(UsercentricsConsentMediation, applied)

namespace {

// Everything granted to the vendors 1 to 800, and nothing to anybody.
constexpr const char *AcceptedTcString = "CP1R2oAP1R2oAAFABBENAwEgAP_AAELAAAAAGQQAYAAgZABecAMABQANAF5gAA",
                     *DeniedTcString = "CP1R2oAP1R2oAAFABBENAwEgAAAAAAAAAAAAAAQAAAAgAAAA",
                     *AcceptedAcString = "2~70.89.93.108.122~dv.149", *DeniedAcString = "2~~dv.70.89.93.108.122.149";

}  // namespace

Usercentrics& Usercentrics::Instance() {
  static auto& usercentrics = *new Usercentrics;
  return usercentrics;
}

// The stored choice stays, as do the country, the region and the settings.
void Usercentrics::Reset() {
  StandIn::Reset();
  variant = CmpVariant::Default;
  hasCmpData = hasTcfData = true;
  templateIds.clear();
  onUpdated = nullptr, onMediation = nullptr;
}

// None means the player has not chosen yet. Any stored value other than "accept" counts as a
// refusal.
std::optional<bool> Usercentrics::Choice() const {
  auto stored = StandInData::ReadTexts("Consent");
  return stored.Has("choice") ? std::optional(stored["choice"] == "accept") : std::nullopt;
}
// No choice gives the same string as a refusal.
std::string Usercentrics::TcString() const { return Choice().value_or(false) ? AcceptedTcString : DeniedTcString; }
std::string Usercentrics::AcString() const { return Choice().value_or(false) ? AcceptedAcString : DeniedAcString; }

List<UsercentricsServiceConsent> Usercentrics::Consents() const {
  List<UsercentricsServiceConsent> consents;
  // The one answer holds for every service; there is no choice for a single one.
  for (auto& id : templateIds) consents.push_back({id, Choice().value_or(false)});
  return consents;
}

void Usercentrics::Initialize(std::function<void(const UsercentricsReadyStatus&)> onReady,
                              std::function<void(const std::string&)> onError) {
  Record("Initialize", SettingsID, RulesetID);
  Answer(
      [this, onReady, onError] {
        if (Fails()) return onError("the consent platform does not answer");
        bool isRequired = variant != CmpVariant::Default;
        // !Choice() asks whether an answer exists, not what it was. Under TCF with a stored
        // "deny", consent is required but is not collected again.
        onReady({isRequired && !Choice(), isRequired, countryCode, regionCode, Consents()});
      },
      0.1f);
}

void Usercentrics::GetTCFData(std::function<void(const std::string&)> answer) {
  Record("GetTCFData");
  // Without TCF data the callback is never called, so callers must not wait for it without a
  // limit. The string is read when the answer comes, not when it was asked for.
  if (hasTcfData) Answer([this, answer] { answer(TcString()); });
}

void Usercentrics::ShowSecondLayer(const UsercentricsBannerSettings& settings, std::function<void()> onDismiss) {
  ShowCard("SecondLayer", settings.showCloseButton, std::move(onDismiss));
}

void Usercentrics::Choose(bool accepts) {
  OrderedMap<std::string, std::string> stored;
  stored.Set("choice", accepts ? "accept" : "deny");
  // Written before the update, because Consents, TcString and AcString read the choice back from
  // storage.
  StandInData::WriteTexts("Consent", stored);
  Update({Consents(), "stand-in", TcString(), GetUSPData().value_or(""), AcString()});
}

void Usercentrics::Update(const UsercentricsUpdatedConsentEvent& event) const {
  // Without a subscriber the update is dropped, not kept for a later one.
  if (onUpdated) onUpdated(event);
}

// Lies over every scene and takes all touches until the player has chosen, or has closed it and left all as it was.
void Usercentrics::ShowCard(const std::string& layer, bool canClose, std::function<void()> onDismiss) {
  Record("Show" + layer);
  Answer([this, canClose, onDismiss] {
    auto card = Copy(Assets::Load<SceneObject>("StandIns/ConsentCard"), nullptr);
    Scenes::KeepOnOverlay(card);
    auto close = card->Child("Card/Close");
    // The button is wired either way, but can be seen and pressed only if the layer may be closed.
    // Closing calls onDismiss without Choose, so nothing is stored and no update is sent.
    close->SetActive(canClose);
    close->Get<Button>()->click.Add(card, [card, onDismiss] { Destroy(card), onDismiss(); });
    for (bool accepts : {true, false})
      card->Child(accepts ? "Card/Accept" : "Card/Deny")
          ->Get<Button>()
          ->click.Add(card, [this, card, accepts, onDismiss] {
            Destroy(card);
            // Comes before onDismiss, so the choice is stored and the subscriber told by the time
            // the caller goes on.
            Choose(accepts);
            onDismiss();
          });
  });
}
