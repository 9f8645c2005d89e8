/*
 * Gives FontTable faulty tables and expects an invalid_argument for each, with the file and line
 * in its message.
 */
#include "engine/graphics/FontTable.h"
#include <gtest/gtest.h>

TEST(FontTable, NamesTheLineOfAMistake)
{
    for(const char *text : {"# well\nface a a.ttf big", "font f\n", "face a a.ttf 1 0 20-\nfont f a", "\nfont f a", "fonts f"})
        EXPECT_THROW(
            try { FontTable table(text); } catch(const std::invalid_argument &mistake) {
                EXPECT_NE(std::string(mistake.what()).find("fonts.txt, line "), std::string::npos) << mistake.what();
                // Thrown on, or EXPECT_THROW would see no exception.
                throw;
            },
            std::invalid_argument)
            << text;
}
