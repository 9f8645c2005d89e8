#pragma once
#include "engine/base/Event.h"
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

// Translates texts into the player's language. A key is usually the text in the language it was first written in.
class LanguageDataComponent
{
public:
    // Looks a text up: null for an unknown key, an empty text for a missing translation.
    using Texts = std::function<const std::string *(const std::string &key, Language language)>;

    explicit LanguageDataComponent(Texts texts) : texts(std::move(texts)) {}

    void SetLanguage();                       // applies the saved language, or the device's if none is saved
    void OnChangeLanguage(Language language); // saves the choice and translates all open screens
    Event<> changed;                          // the language; the screen manager subscribes
    Language CurLanguage() const { return curLanguage; }
    static Language SystemLanguage();    // the device's language, or English if the game does not have it
    std::string LanguageCulture() const; // "EN", "FR", ...

    // Falls back to English, then to the key itself. The caller fills in placeholders such as "{0}".
    std::string GetLocalization(const std::string &key) const;

    // Reserved: amounts are written as plain digits in every language.
    static std::string ConvertCashToLanguage(int cashCount, bool /*withunit*/ = false) { return std::to_string(cashCount); }

private:
    mutable Texts texts; // cleared after a failure
    Language curLanguage = Language::English;
    GameEntry::Registered<LanguageDataComponent> registered{*this};
};
