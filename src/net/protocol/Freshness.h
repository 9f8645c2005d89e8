#pragma once
#include <set>
#include <string>
#include <string_view>
#include <utility>

// Rejects datagrams that were recorded and sent again: accepts each one once, and only for a short time after it was sealed.
class Freshness
{
public:
    static constexpr long long validFor = 60'000;

    bool Accept(std::string_view sealed, long long sentAt, long long now) // milliseconds
    {
        seen.erase(seen.begin(), seen.lower_bound({now - validFor, ""}));
        if(sentAt < now - validFor || sentAt > now + validFor)
            return false;
        return seen.emplace(sentAt, sealed.substr(0, 12)).second; // its nonce, which is never used twice
    }

private:
    std::set<std::pair<long long, std::string>> seen;
};
