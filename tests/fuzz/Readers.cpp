// Every reader of stored or outside text, fed with what nobody would write. The first byte chooses the reader.
//   ./test --fuzz 60     for so many seconds each
#include <cstdlib>

#include "engine/data/Json.hpp"
#include "game/config/CrossPromo.hpp"
#include "game/consent/ConsentStrings.hpp"
#include "game/foundation/crodle/Crodle.hpp"
#include "game/player/UserModel.hpp"

using namespace PellucorGames;

namespace {

using Reader = void (*)(const std::string& text);
// The first byte modulo the size of this table picks the entry: with eight readers a byte of 10
// gives 2, the decryption. A change of order or number sends stored inputs to other readers.
const Reader readers[] = {[](const std::string& text) { CrodleModule::ObjectGraph::Read(text); },
                          [](const std::string& text) { CrodleModule::ObjectGraph::ReadText(text); },
                          [](const std::string& text) { CrodleModule::Encryptor::Decrypt(text, "pass phrase"); },
                          [](const std::string& text) {
                            auto user = Core::Models::UserModel::Parse(text);
                            auto held = WexmoorCore::MakeModel<Core::Models::ReactiveUser>();
                            // The holder already has a user when the parsed one arrives, so
                            // replacing a user is tried as well. What it then writes as JSON has
                            // to be readable again.
                            held->Initialize(std::make_shared<Core::Models::UserModel>("me"));
                            held->Initialize(user);
                            Core::Models::UserModel::Parse(held->UserProfile->ToJson());
                          },
                          [](const std::string& text) {
                            auto old = FromJson<Core::Models::UserProfile>(text);
                            auto bonus = FromJson<Core::Models::BonusProfile>(text);
                            if (old) Core::Models::UserModel(*old, bonus.get()).ToString();
                          },
                          [](const std::string& text) { FromJson<Core::Models::CrossPromo::CrossPromo>(text); },
                          [](const std::string& text) { DataUsageConsentModule::TcfConsents::Decode(text); },
                          [](const std::string& text) {
                            DataUsageConsentModule::AdditionalConsents consents;
                            DataUsageConsentModule::AdditionalConsents::TryParse(text, consents);
                          }};

}  // namespace

// The fuzzer calls this for each input. A Fault is the accepted way to refuse a text; another kind
// of exception is not caught here and leaves the function.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  Log::printed = static_cast<Severity>(3);
  if (size == 0) return 0;
  try {
    // One byte is used up by the choice, so an input of size 1 gives an empty text. The length is
    // passed along, so zero bytes inside the text are kept.
    readers[data[0] % std::size(readers)](std::string(reinterpret_cast<const char*>(data + 1), size - 1));
  } catch (const Fault&) {
    // Refused, as it should be.
  }
  // This is reached after a refused text too, so messages do not pile up from one input to the
  // next.
  Log::Clear();
  return 0;
}
