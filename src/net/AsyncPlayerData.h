#pragma once
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

// The copy of a player's data on the server, from which a reset or another device is restored: the level, and a member for each record. The
// records add their members when they are loaded.
//
//   data.Add("Coins", [&] { return record.GoldCnt; }, [&](int coins) { record.SetGold(coins); });
class AsyncPlayerData
{
public:
    template <class T> using Write = std::function<T()>;
    template <class T> using Restore = std::function<void(const T &)>;

    void SetLevel(Write<int> write, Restore<int> restore);
    // A number (int), a flag (bool) or a text (std::string), as write gives it.
    template <class W, class R> void Add(std::string name, W write, R restore)
    {
        AddMember<std::invoke_result_t<W>>(std::move(name), std::move(write), std::move(restore));
    }

    int Level() const { return level ? level() : 0; }
    std::string ToJson() const;

    // Members that are missing, empty or of another kind change nothing.
    void Take(int level, const std::string &json);
    void TakeRecords(const std::vector<std::string> &records,
                     const std::string &json); // only what belongs to these, by their setting's key

private:
    struct Member;
    void TakeMembers(const std::string &json, const std::function<bool(const Member &)> &isWanted);
    template <class T> void AddMember(std::string name, Write<T> write, Restore<T> restore);
    Write<int> level;
    Restore<int> setLevel;
    std::vector<std::shared_ptr<const Member>> members;
};
