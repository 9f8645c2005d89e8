#pragma once
#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <string>

// The names that the user asks to see, such as GOODS="duck teddy"; all if the variable is not set. A name that nothing has fails the test,
// because the picture of an earlier run would be taken for the new one.
class Chosen
{
public:
    explicit Chosen(const char *variable) : variable(variable)
    {
        if(const char *names = std::getenv(variable))
            left = " " + std::string(names) + " ";
        all = left.empty();
        count = int(std::ranges::count(left, ' ')) - 1;
    }
    ~Chosen()
    {
        if(left.find_first_not_of(' ') != left.npos)
            ADD_FAILURE() << variable << ": nothing is called" << left;
    }

    bool All() const { return all; }
    int Count() const { return count; }
    bool Has(const std::string &name)
    {
        const std::size_t at = all ? left.npos : left.find(" " + name + " ");
        if(at != left.npos)
            left.replace(at, name.size() + 2, " ");
        return all || at != left.npos;
    }

private:
    const char *const variable;
    std::string left; // not found yet
    bool all;
    int count;
};
