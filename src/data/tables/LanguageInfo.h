/*
 * Describes a row that is found by a text instead of a number: the cell K fills Key, and V1 to V10
 * fill the languages from English to Portugal. A language without a cell stays an empty text, so a
 * gap in the translations is no error when reading.
 */
#pragma once
#include <string>

// A text in all languages.
struct LanguageInfo
{
    std::string Key;
    std::string English, French, German, Japanese, Korean, Russian;
    std::string Italian, TraditionalChinese, Spanish, Portugal;

    static void Columns(auto &&column)
    {
        column("Key", &LanguageInfo::Key);
        column("English", &LanguageInfo::English);
        column("French", &LanguageInfo::French);
        column("German", &LanguageInfo::German);
        column("Japanese", &LanguageInfo::Japanese);
        column("Korean", &LanguageInfo::Korean);
        column("Russian", &LanguageInfo::Russian);
        column("Italian", &LanguageInfo::Italian);
        column("TraditionalChinese", &LanguageInfo::TraditionalChinese);
        column("Spanish", &LanguageInfo::Spanish);
        column("Portugal", &LanguageInfo::Portugal);
    }
};
