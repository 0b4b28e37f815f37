#pragma once
#include "services/firebase/FirebaseApp.hpp"

using DocumentFields = OrderedMap<std::string, std::string>;

// A document in the cloud.
struct DocumentReference {
  std::string collection, id;
};

// The maker's document store. The stand-in keeps each document as a file.
class Firestore : public StandIn {
 public:
  static Firestore& DefaultInstance();

  // None: there is no such document.
  Task<std::optional<DocumentFields>> GetSnapshotAsync(const DocumentReference& document);
  // Changes the named fields; fails when the document is missing.
  Task<Nothing> UpdateAsync(const DocumentReference& document, const DocumentFields& fields);
  // Writes the document whole.
  Task<Nothing> SetAsync(const DocumentReference& document, const DocumentFields& fields);

 private:
  Firestore() : StandIn("Firestore") {}
  void CheckWorks(bool isKept = true) const;
};
