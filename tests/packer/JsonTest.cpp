/*
 * Reads small JSON texts through Fields and checks that a mistake gives a message that starts with
 * the given place and contains the offending word.
 */
#include "packer/Json.h"
#include <gtest/gtest.h>

TEST(Fields, NameTheFileAndTheWordOfEveryMistake)
{
    struct Case
    {
        const char *part, *says;
    } cases[] = {
        {R"({"size": [1, 2], "colour": "#ff8000"})", ""},
        {R"({"colour": "#ff8000"})", "size"},
        {R"({"size": "large"})", "size"},
        {R"({"size": [1, 2, 3, 4]})", "size"},
        {R"({"size": [1, 2], "colour": "red"})", "red"},
        {R"({"size": [1, 2], "colour": "#ff80zz"})", "#ff80zz"},
        {R"({"size": [1, 2], "sise": 3})", "sise"},
        {R"([1, 2])", "object"},
    };
    for(const auto &[part, says] : cases)
    {
        std::string problem;
        try
        {
            const Json json = Json::parse(part);
            const Fields fields(json, "toys.json: duck");
            fields.Need("size");
            fields.Vector("size");
            fields.Colour("colour");
            // Has to come last: it reports keys that no call above asked for, such as sise.
            fields.Done();
        }
        catch(const std::exception &error)
        {
            problem = error.what();
        }
        // An empty word means that no error is expected. The search below then succeeds too, since
        // an empty string is found in any text.
        EXPECT_EQ(problem.empty(), !*says) << part << problem;
        EXPECT_NE(problem.find(says), std::string::npos) << part << problem;
        EXPECT_EQ(problem.starts_with("toys.json: duck"), *says != 0) << problem;
    }
}
