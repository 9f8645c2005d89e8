#pragma once
#include "engine/gui/Data.h"
#include "packer/ui/Drawings.h"
#include "packer/ui/Sheet.h"
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>

// A component as it was read, with what only the packer needs to know of it.
struct Component
{
    struct Extra // of each element
    {
        const Component *type = nullptr; // what it shows, when that is a component
        Vec2 written;                    // its place as the description gives it: of a text, the point it hangs on
        std::string tie;
        Node node;
    };

    std::string package, name;
    Node node; // where it is defined
    gui::ComponentData data;
    std::vector<Extra> extras;

    std::string Url() const { return package + "/" + name; }
    int Find(std::string_view child) const; // -1: there is none
    std::string Names() const;              // of all children, for messages
};

// What a package is called and which pictures it brings along.
struct PackageInfo
{
    std::string name, bundle;
    std::vector<std::string> pictures; // patterns such as "badges/club_*"
    bool alone = false;                // loaded before all others: it has a copy of every picture that it shows
};

// Turns descriptions into components. A component is read when it is first asked for, by whoever shows it or by name.
class Reader
{
public:
    Reader(Drawings &drawings, std::vector<PackageInfo> packages);

    void Add(const std::string &package, std::shared_ptr<const Source> source, const std::string &name);
    const Component *Find(const std::string &package, const std::string &name); // "Name" there or in the kit's package, "Package/Name"
    std::vector<const Component *> ReadAll(std::vector<std::string> &mistakes);
    Sheet &SheetOf(const std::string &package) { return sheets[package]; }

    // Returns the URL of a picture that a description shows. An icon goes into the bundle of the package that shows it.
    std::string Need(const std::string &package, const Node &node, const std::string &picture, float scale);

    // These two pack the pictures that code asks for by name. NeedAll packs those that packages.csv lists, and those that no description
    // outside the kit's package shows.
    void Alias(const std::string &name, const std::string &picture);
    void NeedAll();

    static constexpr const char *kit = "GuiGameStage"; // always loaded: all share its components and pictures

private:
    friend class ComponentReader;
    struct Entry
    {
        Node node;
        std::unique_ptr<Component> component;
        bool reading = false;
    };
    void Index(const std::string &package, const Node &node, const std::string &owner);
    void Define(const std::string &package, const Node &node, const std::string &name);
    void NeedByName(const std::string &picture);
    const PackageInfo &Home(const std::string &package, const std::string &picture) const;

    Drawings &drawings;
    std::vector<PackageInfo> packages;
    std::vector<std::shared_ptr<const Source>> sources;
    std::map<std::string, Entry> entries;
    std::map<std::string, Sheet> sheets;
    std::set<std::string> shownOutsideKit;
};
