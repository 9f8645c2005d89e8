#pragma once
#include "frame/GameEntry.h"
#include <functional>
#include <string>

enum class Language
{
    English = 1,
    Portugal = 2,
    Spanish = 3,
    Vietnamese = 4,
    Indonesia = 5,
    Indian = 6,
    Malaysian = 7,
    French = 8,
    Thai = 9,
    Filipino = 10,
    Osmanli = 11,
    Polish = 12,
    Japanese = 13,
    Korean = 14,
    SimplifiedChinese = 15,
    TraditionalChinese = 16,
    Russian = 17,
    German = 18,
    Italian = 19
};

// Puts the game's words into the player's language. A word's key is mostly what it says in the language that it was first written in.
class LanguageDataComponent
{
public:
    // What the tables say: nothing for an unknown key, an empty text where a language has none.
    using Texts = std::function<const std::string *(const std::string &key, Language language)>;

    explicit LanguageDataComponent(Texts texts) : texts(std::move(texts)) {}

    void SetLanguage();                       // the player's choice, or the device's language while there is none
    void OnChangeLanguage(Language language); // the player chooses: all that is shown speaks it at once
    Language CurLanguage() const { return curLanguage; }
    std::string LanguageCulture() const; // "EN", "FR", ...

    // In English where there is no translation; the key itself where there is nothing at all. "{0}" in it is left to the caller.
    std::string GetLocalization(const std::string &key) const;

private:
    mutable Texts texts; // nothing once they have failed
    Language curLanguage = Language::English;
    GameEntry::Registered<LanguageDataComponent> registered{*this};
};
