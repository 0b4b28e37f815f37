#pragma once
#include "engine/time/Tasks.hpp"
#include "game/foundation/Module.hpp"

namespace PellucorGames::PrivacyPolicyModule {

// A link of the configuration, and what its last validation said of it.
struct HtmlUrl {
  enum class MessageType { None, Info, Warning, Error };

  bool valid = false;
  std::string message = "Not Yet Validated!";
  MessageType type = MessageType::Error;
  std::string url;

  bool ShowErrorInfoBox() const { return !valid; }
  bool ShowSuccessInfoBox() const { return valid; }
};

class PrivacyPolicyConfig : public Jorbitt::OfflineModuleConfig {
 public:
  HtmlUrl privacyPolicyURL, termsAndConditionsURL;

  // For whoever edits the configuration: asks the page itself. The configuration stays alive meanwhile.
  Routine Validate(HtmlUrl PrivacyPolicyConfig::*setting);

  COMPONENT(PrivacyPolicyConfig, Jorbitt::OfflineModuleConfig)
};

class PrivacyPolicyDebugger;

// Opens the game's two legal pages.
class PrivacyPolicy : public Jorbitt::Module<PrivacyPolicy, PrivacyPolicyConfig, PrivacyPolicyDebugger> {
 public:
  static std::string PrivacyPolicyURL();
  static std::string TermsAndConditionsURL();
  static void DisplayPrivacyPolicy();
  static void DisplayTermsAndConditions();

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class PrivacyPolicyDebugger
    : public Jorbitt::ModuleDebugger<PrivacyPolicyDebugger, PrivacyPolicy, PrivacyPolicyConfig> {
 protected:
  void InitializeOptionalParameters() override;
};

}  // namespace PellucorGames::PrivacyPolicyModule
