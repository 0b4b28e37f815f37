/*
 * Keeps documents as stored texts and answers through tasks. Writes happen inside the call but
 * reads only when their answer is due, so a read started after a write finds it even if the
 * write's task is still open. Each answer passes CheckWorks first.
 */
#include "services/firebase/Firestore.hpp"

#include "engine/data/Files.hpp"
#include "services/StandInData.hpp"

namespace {

// The id comes from stored text and must not steer the path.
std::string NameOf(const DocumentReference& document) {
  return "Documents/" + Files::SafeName(document.collection) + "/" + Files::SafeName(document.id);
}
bool Exists(const DocumentReference& document) { return Files::Exists(StandInData::PathOf(NameOf(document))); }

}  // namespace

Firestore& Firestore::DefaultInstance() {
  static auto& store = *new Firestore;
  return store;
}

void Firestore::CheckWorks(bool isKept) const {
  // A write that could not be stored looks to the caller just like a service out of reach.
  if (Fails() || !isKept) throw FirebaseException(14, "the document store cannot be reached");
}

Task<std::optional<DocumentFields>> Firestore::GetSnapshotAsync(const DocumentReference& document) {
  Record("Get", document.id);
  return AnswerTask<std::optional<DocumentFields>>([this, document]() -> std::optional<DocumentFields> {
    CheckWorks();
    // Checked after CheckWorks, so that a failing service is not mistaken for a missing document.
    if (!Exists(document)) return std::nullopt;
    return StandInData::ReadTexts(NameOf(document));
  });
}

// Written inside the call, as the real client keeps writes for later; only the answer waits.
Task<Nothing> Firestore::UpdateAsync(const DocumentReference& document, const DocumentFields& fields) {
  Record("Update", document.id);
  bool exists = Exists(document), isKept = true;
  if (exists && !Fails()) {
    // The stored fields are read first so that those not named survive: {a: 1, b: 2} updated with
    // {b: 3} becomes {a: 1, b: 3}.
    auto all = StandInData::ReadTexts(NameOf(document));
    for (auto& [key, text] : fields) all.Set(key, text);
    isKept = StandInData::WriteTexts(NameOf(document), all);
  }
  return AnswerTask<Nothing>([this, exists, isKept] {
    CheckWorks(isKept);
    if (!exists) throw FirebaseException(5, "there is no such document");
    return Nothing{};
  });
}

Task<Nothing> Firestore::SetAsync(const DocumentReference& document, const DocumentFields& fields) {
  Record("Set", document.id);
  // A failing service writes nothing, yet isKept is true then; the error is left to the Fails test
  // in CheckWorks.
  bool isKept = Fails() || StandInData::WriteTexts(NameOf(document), fields);
  return AnswerTask<Nothing>([this, isKept] { return CheckWorks(isKept), Nothing{}; });
}
