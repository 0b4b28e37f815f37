#pragma once
#include <string>

// Finds a word in a sentence as a reader would: in capitals, with other letter forms, without its vowel marks.
namespace KeywordSearch {

// In bytes of the sentence. False, and nothing changed, if the word is not there.
bool TryFindMatchRange(const std::string& sentence, const std::string& word, size_t& start, size_t& length);

}  // namespace KeywordSearch
