/*
 * Keeps an index of the components in the descriptions, reads each when it is first asked for, and
 * decides which package's sheet prints a picture. Add has to register the sources before Find is
 * asked for their components; Find runs a ComponentReader, which may lead back to Find for
 * components shown inside. Reading also notes the icons shown outside the kit, and NeedAll relies
 * on that list, so it belongs after ReadAll.
 */
#include "packer/ui/Reader.h"
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>
#include <filesystem>
#include <fnmatch.h>

namespace fs = std::filesystem;

int Component::Find(std::string_view child) const
{
    for(std::size_t i = 0; i < data.elements.size(); ++i)
        if(!child.empty() && data.elements[i].name == child)
            return int(i);
    return -1;
}

std::string Component::Names() const
{
    std::string names;
    for(const gui::ElementData &element : data.elements)
        if(!element.name.empty())
            names += (names.empty() ? "" : ", ") + element.name;
    return names.empty() ? "nothing with a name" : names;
}

Reader::Reader(std::string content, Drawings &drawings, std::vector<PackageInfo> packages)
    : content(std::move(content)), drawings(drawings), packages(std::move(packages))
{
}

void Reader::Define(const std::string &package, const Node &node, const std::string &name)
{
    const auto [at, fresh] = entries.try_emplace(package + "/" + name, Entry{node, nullptr});
    if(!fresh)
        node.Fail(Format("there is a component \"{0}\" already: {1}", name, at->second.node.Place()));
}

static bool IsComponent(const Node &node)
{
    return node.Tag() == "g" && !node.Has("data-is") && !node.Has("data-list") && (node.Has("data-class") || node.Has("data-kind"));
}

std::string ClassName(const Node &node, const std::string &owner)
{
    // Without data-class, an element with the id "buy" in "Shop" is called "Shop_buy".
    return node.Has("data-class") ? node.Text("data-class") : owner + "_" + node.Text("id");
}

void Reader::Index(const std::string &package, const Node &node, const std::string &owner)
{
    for(const Node &child : node.Children())
    {
        // A component becomes the owner of what lies in it, so names chain: "icon" in "Shop_buy"
        // is "Shop_buy_icon". Other elements pass their owner on.
        const std::string name = IsComponent(child) ? ClassName(child, owner) : owner;
        if(IsComponent(child))
            Define(package, child, name);
        Index(package, child, name);
    }
}

void Reader::Add(const std::string &package, std::shared_ptr<const Source> source, const std::string &name)
{
    const Node root(*source, source->xml.document_element());
    // Nodes refer to their source, and the entries keep nodes, so the source has to live as long
    // as the reader.
    sources.push_back(std::move(source));
    if(root.Tag() != "svg")
        root.Fail("expected <svg viewBox=\"0 0 width height\">");
    Define(package, root, name);
    Index(package, root, name);
}

const Component *Reader::Find(const std::string &package, const std::string &name)
{
    auto at = entries.find(name);
    if(name.find('/') == std::string::npos)
    {
        // The package's own component hides one of the same name in the kit.
        at = entries.find(package + "/" + name);
        if(at == entries.end())
            at = entries.find(std::string(kit) + "/" + name);
    }
    if(at == entries.end())
        return nullptr;
    Entry &entry = at->second;
    // It is still being read further up the call stack: A shows B, which shows A.
    if(entry.reading)
        entry.node.Fail("this component lies in itself");
    if(!entry.component)
    {
        const std::string home = at->first.substr(0, at->first.find('/'));
        auto fresh = std::make_unique<Component>(Component{home, at->first.substr(home.size() + 1), entry.node, {}, {}});
        entry.reading = true;
        try
        {
            ComponentReader(*this, drawings, *fresh).Read();
        }
        catch(...)
        {
            // Otherwise the next user would be told that the component lies in itself, instead of
            // the real mistake. The component stays unset, so that user reads it again.
            entry.reading = false;
            throw;
        }
        entry.reading = false;
        entry.component = std::move(fresh);
    }
    return entry.component.get();
}

std::vector<const Component *> Reader::ReadAll(std::vector<std::string> &mistakes)
{
    std::vector<const Component *> all;
    for(const auto &[url, entry] : entries)
        try
        {
            // The key holds a '/', so Find takes it as a full URL and ignores the package.
            all.push_back(Find("", url));
        }
        catch(const Mistake &mistake)
        {
            if(std::find(mistakes.begin(), mistakes.end(), mistake.what()) == mistakes.end()) // thrown for each user of the component
                mistakes.push_back(mistake.what());
        }
    return all;
}

static bool Lists(const PackageInfo &package, const std::string &picture)
{
    const auto fits = [&](const std::string &pattern) { return fnmatch(pattern.c_str(), picture.c_str(), 0) == 0; };
    return std::any_of(package.pictures.begin(), package.pictures.end(), fits);
}

// Icons lie in folders ("ui/duck"). The pieces of the kit ("panel") do not, and all packages share them.
static bool IsIcon(const std::string &picture) { return picture.find('/') != std::string::npos; }

const PackageInfo &Reader::Home(const std::string &package, const std::string &picture) const
{
    const PackageInfo *home = nullptr;
    for(const PackageInfo &info : packages)
    {
        // A package that is loaded alone keeps its own copy, whatever other rows say. Otherwise
        // the last row that lists the picture wins, and the kit is the fallback wherever its row
        // stands; its own patterns are not asked here.
        if(info.alone && info.name == package)
            return info;
        if(info.name == kit ? !home : Lists(info, picture))
            home = &info;
    }
    if(!home)
        throw Mistake(Format("packages.csv: expected a row for {0}", kit));
    return *home;
}

std::string Reader::Need(const std::string &package, const Node &node, const std::string &picture, float scale)
{
    const Drawing &drawing = drawings.Need(node, picture);
    std::string home = Home(package, picture).name;
    // An icon that no other row claims goes to the package that shows it, so two such packages get
    // a copy each. Pieces of the kit stay shared.
    if(home == kit && package != kit && IsIcon(picture))
    {
        home = package;
        shownOutsideKit.insert(picture);
    }
    return home + "/" + sheets[home].Need(picture, drawing, scale);
}

void Reader::NeedSound(const Node &node, const std::string &name) const
{
    if(!fs::exists(content + "/sounds/effects/" + name + ".json") && !fs::exists(content + "/sounds/music/" + name + ".json"))
        node.Fail(Format("no sound \"{0}\" in content/sounds", name));
}

void Reader::NeedEffect(const Node &node, const std::string &name) const
{
    if(!fs::exists(content + "/effects/" + name + ".json"))
        node.Fail(Format("no effect \"{0}\" in content/effects", name));
}

void Reader::NeedAll()
{
    // Home gives the kit for an icon that no other row lists. If a description elsewhere has
    // already taken that icon, the kit skips it, unless its own patterns list it.
    for(const std::string &name : drawings.Names())
        if(const PackageInfo &home = Home("", name); !shownOutsideKit.contains(name) || Lists(home, name))
            NeedByName(name);
}

void Reader::NeedByName(const std::string &picture)
{
    // The drawing must exist: NeedAll takes its names from the drawings, and Alias checks first.
    const Drawing &drawing = *drawings.Find(picture);
    // No element tells how large code will show it, so an unsliced picture gets half size. The
    // sheet keeps a larger scale if a description asked for one.
    sheets[Home("", picture).name].Need(picture, drawing, drawing.Sliced() ? 1 : 0.5f);
}

void Reader::Alias(const std::string &name, const std::string &picture)
{
    if(!drawings.Find(picture))
        throw Mistake(Format("content/pictures/names.csv: {0}: no picture \"{1}\"", name, picture));
    NeedByName(picture);
    sheets[Home("", picture).name].Alias(picture, name);
}
