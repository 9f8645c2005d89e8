/*
 * Chooses the current language and translates texts into it. SetLanguage applies the saved or the
 * device's language and OnChangeLanguage a new choice; both leave it in curLanguage, which
 * GetLocalization reads at each lookup. One table serves both directions, from device code to
 * language and from language to culture.
 */
#include "frame/LanguageDataComponent.h"
#include "engine/base/Log.h"
#include "engine/graphics/Font.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"

// The codes of device languages, which also name the culture for dates. Any other code means English.
static constexpr std::pair<Language, const char *> cultures[] = {
    {Language::Portugal, "PT"}, {Language::Spanish, "ES"}, {Language::French, "FR"},
    {Language::Japanese, "JA"}, {Language::Korean, "KO"},  {Language::TraditionalChinese, "ZH"},
    {Language::Russian, "RU"},  {Language::German, "DE"},  {Language::Italian, "IT"},
};

void LanguageDataComponent::SetLanguage()
{
    const int chosen = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::ClientLanguage);
    curLanguage = chosen < 0 ? SystemLanguage() : Language(chosen);
    // The cast accepts any number, so a saved 0 or 20 is caught here. A language in range but
    // without a row in the table, such as Thai (9), stays and gets the culture "EN".
    if(curLanguage < Language::English || curLanguage > Language::Italian)
    {
        Log::Error("LanguageInfo doesn't have language:{0}", chosen);
        curLanguage = Language::English;
    }
    Font::SetLanguage(LanguageCulture());
}

Language LanguageDataComponent::SystemLanguage()
{
    for(const auto &[language, code] : cultures)
        if(GameEntry::Device().GetLanguageCode() == code)
            return language;
    return Language::English;
}

void LanguageDataComponent::OnChangeLanguage(Language language)
{
    // Set first: LanguageCulture reads it, and the listeners below must find the new language and
    // font in place.
    curLanguage = language;
    Font::SetLanguage(LanguageCulture());
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ClientLanguage, int(language));
    changed.Fire();
    GameEntry::Event().Fire(LangChangeEventArg{});
}

std::string LanguageDataComponent::LanguageCulture() const
{
    for(const auto &[language, code] : cultures)
        if(language == curLanguage)
            return code;
    return "EN";
}

// If the texts cannot be read, the keys are shown. Most of them are readable.
std::string LanguageDataComponent::GetLocalization(const std::string &key) const
try
{
    if(!texts)
        return key;
    const std::string *text = texts(key, curLanguage);
    if(!text)
    {
        Log::Warning("LanguageInfoDic doesn't contains key:{0}", key);
        return key;
    }
    if(text->empty())
        text = texts(key, Language::English);
    return text->empty() ? key : *text;
}
catch(...)
{
    Log::Exception("texts", std::current_exception());
    // Makes later calls return the key at the first check, so a failing lookup is logged once.
    texts = nullptr;
    return key;
}
