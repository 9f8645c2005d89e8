#pragma once
#include <set>
#include <string>
#include <string_view>
#include <utility>

// Datagrams can be caught and sent again. This lets each one through once, and only soon after it was sealed.
class Freshness
{
public:
    static constexpr long long validFor = 60'000;

    bool Accept(std::string_view sealed, long long sentAt, long long now) // milliseconds
    {
        seen.erase(seen.begin(), seen.lower_bound({now - validFor, ""}));
        if(sentAt < now - validFor || sentAt > now + validFor)
            return false;
        return seen.emplace(sentAt, sealed.substr(0, 12)).second; // its nonce: never the same twice
    }

private:
    std::set<std::pair<long long, std::string>> seen;
};
