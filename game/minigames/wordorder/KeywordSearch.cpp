/*
 * Matches with ICU's collation rules instead of comparing characters, because case, accents and
 * vowel marks differ between a sentence and its word. TryFindMatchRange first searches the texts
 * as they are, then FindLoosely searches copies reduced to plain letters. Such a copy records
 * where each letter came from, which leads a match back to the original text. ICU counts in UTF-16
 * units, so the range is turned into UTF-8 bytes at the very end.
 */
#include "game/minigames/wordorder/KeywordSearch.hpp"

#include <unicode/normalizer2.h>
#include <unicode/stsearch.h>
#include <unicode/tblcoll.h>
#include <unicode/uchar.h>

#include <memory>
#include <vector>

namespace KeywordSearch {
namespace {

using icu::UnicodeString;

// Of the first place, by what differs between letters at this strength; if wanted, without regard to blanks and signs.
bool Find(const UnicodeString& text, const UnicodeString& word, icu::Collator::ECollationStrength strength, int& start,
          int& length, bool skipsSigns = false) {
  if (text.isEmpty() || word.isEmpty()) return false;
  UErrorCode fault = U_ZERO_ERROR;
  std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getRoot(), fault));
  if (U_FAILURE(fault)) return false;
  collator->setStrength(strength);
  // Shifted handling makes blanks and punctuation count for nothing at primary strength, so "dont"
  // finds "don't".
  if (skipsSigns) collator->setAttribute(UCOL_ALTERNATE_HANDLING, UCOL_SHIFTED, fault);
  icu::StringSearch search(word, text, static_cast<icu::RuleBasedCollator*>(collator.get()), nullptr, fault);
  start = U_SUCCESS(fault) ? search.first(fault) : USEARCH_DONE;
  length = search.getMatchedLength();
  return U_SUCCESS(fault) && start != USEARCH_DONE && length > 0;
}

bool IsArabicLike(UChar32 code) {
  return (code >= 0x600 && code <= 0x6FF) || (code >= 0x750 && code <= 0x77F) || (code >= 0x8A0 && code <= 0x8FF) ||
         (code >= 0xFB50 && code <= 0xFDFF) || (code >= 0xFE70 && code <= 0xFEFF);
}
bool IsHebrew(UChar32 code) { return code >= 0x590 && code <= 0x5FF; }

// What only joins or decorates letters.
bool IsSkipped(UChar32 code) {
  constexpr UChar32 Tatweel = 0x640, TailFragment = 0xFE73;
  auto type = u_charType(code);
  // Other scripts keep their marks here; the primary strength of the loose search disregards
  // accents anyway.
  return code == Tatweel || code == TailFragment || type == U_FORMAT_CHAR ||
         (type == U_NON_SPACING_MARK && (IsArabicLike(code) || IsHebrew(code)));
}

// Letters in their plain form, and from where in the text each of them comes.
struct Loose {
  explicit Loose(const UnicodeString& text) {
    UErrorCode fault = U_ZERO_ERROR;
    auto plain = icu::Normalizer2::getNFKCInstance(fault);
    for (int i = 0; i < text.length() && U_SUCCESS(fault); i = text.moveIndex32(i, 1)) {
      auto parts = plain->normalize(UnicodeString(text.char32At(i)), fault);
      for (int k = 0; k < parts.length(); k = parts.moveIndex32(k, 1)) {
        if (IsSkipped(parts.char32At(k))) continue;
        letters.append(parts.char32At(k));
        // Keeps one place for each UTF-16 unit of letters, so that a match index can be used
        // directly. The ligature "ﬁ" at 5 becomes "f" and "i", and both get place 5; a surrogate
        // pair gets two equal entries.
        places.resize(static_cast<size_t>(letters.length()), i);
      }
    }
  }
  UnicodeString letters;
  std::vector<int> places;
};

bool FindLoosely(const UnicodeString& text, const UnicodeString& word, int& start, int& length) {
  Loose where(text), what(word);
  auto finds = [&](bool skipsSigns) {
    // Only the word is trimmed. Trimming the sentence's letters would shift them against their
    // places.
    return Find(where.letters, what.letters.trim(), icu::Collator::PRIMARY, start, length, skipsSigns);
  };
  // Apostrophes and hyphens are written in many ways. But first comes what stands there as one word.
  if (!finds(false) && !finds(true)) return false;
  // One whole character past the origin of the last matched letter, so a ligature or surrogate
  // pair is never cut in two.
  int end = text.moveIndex32(where.places[static_cast<size_t>(start + length - 1)], 1);
  // The marks of the last letter belong to it.
  while (end < text.length() && IsSkipped(text.char32At(end))) end = text.moveIndex32(end, 1);
  start = where.places[static_cast<size_t>(start)];
  length = end - start;
  return true;
}

int BytesOf(const UnicodeString& text) {
  std::string bytes;
  return static_cast<int>(text.toUTF8String(bytes).size());
}

}  // namespace

bool TryFindMatchRange(const std::string& sentence, const std::string& word, size_t& start, size_t& length) {
  auto text = UnicodeString::fromUTF8(sentence), wanted = UnicodeString::fromUTF8(word);
  int from = 0, count = 0;
  if (UnicodeString(wanted).trim().isEmpty()) return false;
  // Secondary strength ignores case but tells accents apart. A failed search may already have
  // written to from and count, so the caller's variables are set only after a success.
  if (!Find(text, wanted, icu::Collator::SECONDARY, from, count) && !FindLoosely(text, wanted, from, count))
    return false;
  // The bytes before the match give its start: after a single "é", from is 1 but start is 2.
  start = static_cast<size_t>(BytesOf(text.tempSubString(0, from)));
  length = static_cast<size_t>(BytesOf(text.tempSubString(from, count)));
  return true;
}

}  // namespace KeywordSearch
