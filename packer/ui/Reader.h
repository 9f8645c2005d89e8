#pragma once
#include "engine/gui/Data.h"
#include "packer/ui/Drawings.h"
#include "packer/ui/Sheet.h"
#include <map>
#include <memory>
#include <set>

// A component as it was read, with data that only the packer needs.
struct Component
{
    struct Extra // of each element
    {
        const Component *type = nullptr; // the component that it shows, if any
        Vec2 written;                    // its position in the description; for a text, the anchor point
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

// The name of a package and the pictures that it contains.
struct PackageInfo
{
    std::string name, bundle;
    std::vector<std::string> pictures; // patterns such as "badges/club_*"
    bool alone = false;                // loaded before all others, so it has its own copy of every picture that it shows
};

// Converts descriptions to components. A component is read when it is first needed, by name or by another component that shows it.
class Reader
{
public:
    Reader(std::string content, Drawings &drawings, std::vector<PackageInfo> packages);

    void Add(const std::string &package, std::shared_ptr<const Source> source, const std::string &name);
    const Component *Find(const std::string &package, const std::string &name); // "Name" there or in the kit's package, "Package/Name"
    std::vector<const Component *> ReadAll(std::vector<std::string> &mistakes);
    Sheet &SheetOf(const std::string &package) { return sheets[package]; }

    // Returns the URL of a picture that a description shows. An icon goes into the bundle of the package that shows it.
    std::string Need(const std::string &package, const Node &node, const std::string &picture, float scale);

    // Refuse an element that plays something which does not exist.
    void NeedSound(const Node &node, const std::string &name) const;
    void NeedEffect(const Node &node, const std::string &name) const;

    // Pack the pictures that code uses by name. NeedAll packs those that packages.csv lists, and those of the kit that no description
    // outside the kit's package shows.
    void Alias(const std::string &name, const std::string &picture);
    void NeedAll();

    static constexpr const char *kit = "GuiGameStage"; // always loaded; all packages share its components and pictures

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

    const std::string content;
    Drawings &drawings;
    std::vector<PackageInfo> packages;
    std::vector<std::shared_ptr<const Source>> sources;
    std::map<std::string, Entry> entries;
    std::map<std::string, Sheet> sheets;
    std::set<std::string> shownOutsideKit;
};
