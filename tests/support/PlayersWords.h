#pragma once

// What players type with the keyboards of the ten languages: a name and a line of chat, with everyday symbols and emoji.
struct PlayersWords
{
    const char *name, *line;
};
inline constexpr PlayersWords playersWords[] = {
    {"Zoë O’Neil", "That was so close… thanks! 👍🏽 5️⃣ stars & £3 ♡ ( ͡° ͜ʖ ͡°)"},
    {"Jérôme", "Ça y est, « gagné » ! Œufs à 2 € 🇫🇷 ❤️"},
    {"Jörg Weiß", "Größe? Übung! „Na klar“ – 100 % ✓"},
    {"★𠮷ゆい★", "お疲れ様でした♪ 誰か直してください(≧▽≦) ﾖﾛｼｸ ｗｗ"},
    {"김하늘♥", "〈안녕하세요〉~ 내일 봬요 ㅋㅋㅋ ㅠㅠ ₩1000 ^^"},
    {"Ёжик Щукин", "Привет! За́мок №5 — «ура», 100 ₽ ))"},
    {"Niccolò", "È così, perché no? Però… più tardi! 🇮🇹"},
    {"櫻桃小丸子", "謝謝大家！ㄏㄏ ㄅㄅ 明天見～ (´･ω･`) ◕‿◕"},
    {"Íñigo Peña", "¿Qué tal? ¡Mañana más! El 2.º nivel ♫"},
    {"João Łukasz", "Não consigo, coração ☆ Γιώργος, Şükrü: R$ 5"},
};
