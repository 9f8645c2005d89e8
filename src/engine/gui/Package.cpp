/*
 * Keeps the list of loaded UI packages, finds pictures and components in them by URL, and builds
 * components. Each entry holds its package weakly and, until it is removed, strongly as well, so a
 * removed package can still be found while something shares it. Lookups go through Search, which
 * may first ask the source for the package. Packages::Create makes a component's parts in order
 * and is called again, by way of MakeElement, for parts that have a source of their own. Atlas
 * pages are unpacked when a sprite asks for them and dropped by FreeUnseenPages.
 */
#include "engine/gui/Package.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Button.h"
#include "engine/gui/List.h"
#include "engine/gui/PageCache.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Text.h"
#include <algorithm>
#include <unordered_map>

namespace gui
{
struct Package
{
    PackageData data;
    std::shared_ptr<const Bundle> bundle;
    // The keys and pointers of both maps refer into data, so data must not change once Register
    // has filled them.
    std::unordered_map<std::string_view, const PictureData *> pictures;
    std::unordered_map<std::string_view, const ComponentData *> components;
    struct Page
    {
        std::unique_ptr<const Texture> texture; // null until it is first drawn
        bool halved = false;
        float unseen = 0; // seconds since it was last drawn
    };
    mutable std::vector<Page> pages;
};

namespace
{
struct Entry
{
    std::string name;
    std::weak_ptr<const Package> package;
    std::shared_ptr<const Package> held; // null once it is removed
};
std::vector<Entry> entries; // in the order in which they were added

std::unordered_map<std::string, Packages::Maker> &Classes()
{
    // Built on the first call, so that SetClass also works from the initializer of a global in
    // another source file, whichever runs first.
    static std::unordered_map<std::string, Packages::Maker> classes;
    return classes;
}

std::function<void(std::string_view)> source;

// Also true for a package that was removed but is still in use, unlike Packages::Has. Search then
// finds it without asking the source.
bool IsThere(std::string_view name)
{
    return std::any_of(entries.begin(), entries.end(), [&](const Entry &entry) { return entry.name == name && !entry.package.expired(); });
}

// Calls `look` for the package that the URL names or, if it names none, for all packages. Returns the first result.
template <class Look> auto Search(std::string_view url, Look look) -> decltype(look(std::shared_ptr<const Package>(), url))
{
    const std::size_t cut = url.find('/');
    // The source may add to the entries, so it is called before any loop over them starts.
    if(cut != std::string_view::npos && source && !IsThere(url.substr(0, cut)))
        source(url.substr(0, cut));
    if(cut != std::string_view::npos)
        for(const Entry &entry : entries)
            if(entry.name == url.substr(0, cut))
                if(const auto package = entry.package.lock())
                    if(auto found = look(package, url.substr(cut + 1)))
                        return found;
    // Reached with a bare name, and also when the named package lacks the item. The whole URL,
    // slash included, is then tried as a name, and the package added first wins.
    for(const Entry &entry : entries)
        if(const auto package = entry.package.lock())
            if(auto found = look(package, url))
                return found;
    return {};
}

struct FoundComponent
{
    std::shared_ptr<const Package> package;
    const ComponentData *data = nullptr;
    explicit operator bool() const { return data; }
    std::string Url() const { return package->data.name + "/" + data->name; }
};

FoundComponent Look(std::string_view url)
{
    return Search(url, [](const std::shared_ptr<const Package> &package, std::string_view name) {
        const auto place = package->components.find(name);
        return place == package->components.end() ? FoundComponent() : FoundComponent{package, place->second};
    });
}

std::unique_ptr<Object> MakeElement(const ElementData &data)
{
    switch(data.kind)
    {
    case Kind::Image:
        return std::make_unique<Image>(data);
    case Kind::Loader:
        return std::make_unique<Loader>(data);
    case Kind::Text:
        return std::make_unique<Text>(data);
    case Kind::RichText:
        return std::make_unique<RichText>(data);
    case Kind::TextInput:
        return std::make_unique<TextInput>(data);
    case Kind::Graph:
        return std::make_unique<Graph>(data);
    case Kind::List:
        return std::make_unique<List>(data);
    case Kind::MovieClip:
        return std::make_unique<MovieClip>(data);
    default:
        break;
    }
    // A source that cannot be created, like an empty one, leads to a plain component, so the
    // element keeps its slot and can still hold children.
    std::unique_ptr<Component> component = data.source.empty() ? nullptr : Packages::Create(data.source);
    if(!component)
        component = std::make_unique<Component>();
    component->Settle(data);
    return component;
}

// A holder stands where a component could not be created, because its package is missing or damaged.
bool IsMissing(const ElementData &data, const Object &made)
{
    // The kind is checked first, because the unchecked cast is valid only for kinds that
    // MakeElement builds as components.
    return data.kind <= Kind::ProgressBar && !data.source.empty() && static_cast<const Component &>(made).Url().empty();
}

constexpr int smallerCopies = 4; // pictures are drawn at no less than a sixteenth of their size

std::vector<::Picture> Unpack(std::shared_ptr<const Bundle> bundle, std::string file)
{
    const auto bytes = bundle ? bundle->Find(file) : nullptr;
    ::Picture picture;
    if(bytes && picture.Unpack(*bytes))
        return ::Picture::WithSmaller(std::move(picture), smallerCopies);
    Log::Error("a UI package has no {0}, or it is damaged", file);
    // One pixel stands in for the page, so Sprite::Page has a texture to return and need not
    // unpack again at each draw.
    return {::Picture(1, 1)};
}

bool Register(std::shared_ptr<Package> package)
{
    for(const PictureData &picture : package->data.pictures)
        package->pictures.emplace(picture.name, &picture);
    for(const ComponentData &component : package->data.components)
        package->components.emplace(component.name, &component);
    package->pages.resize(std::size_t(std::max(0, package->data.pages)));
    std::erase_if(entries, [&](const Entry &entry) { return entry.name == package->data.name; });
    entries.push_back({package->data.name, package, package});
    return true;
}
}

const Texture &Sprite::Page() const
{
    Package::Page &page = package->pages.at(std::size_t(picture->page));
    // A half-size page is loaded anew once full size is wanted. The reverse is not done: a
    // full-size page stays until it is freed.
    if(!page.texture || (page.halved && !Quality::HalfSize()))
    {
        page.halved = Quality::HalfSize();
        page.texture = std::make_unique<Texture>(Unpack(package->bundle, "page" + std::to_string(picture->page)), page.halved);
    }
    page.unseen = 0;
    return *page.texture;
}

void FreeUnseenPages(float seconds)
{
    // Only loaded pages gain time, and a page at the limit is still kept: with steps of 0.5 s, the
    // 60th reaches 30 and the page stays, the 61st frees it.
    constexpr float keptFor = 30;
    for(const Entry &entry : entries)
        if(const auto package = entry.package.lock())
            for(Package::Page &page : package->pages)
                if(page.texture && (page.unseen += seconds) > keptFor)
                    page.texture.reset();
}

// ---- packages ----

bool Packages::Add(const std::shared_ptr<const Bundle> &bundle)
{
    const auto bytes = bundle ? bundle->Find("package") : nullptr;
    auto package = std::make_shared<Package>();
    if(!bytes || !Read(*bytes, package->data))
    {
        Log::Error("there is no UI package in the bundle, or it is damaged");
        return false;
    }
    for(Entry &entry : entries) // removed but still in use: it is reused
        if(entry.name == package->data.name && !entry.package.expired())
        {
            // A package that was never removed passes here too, which changes nothing. The
            // description just read is dropped, so pointers into the old one remain valid.
            entry.held = entry.package.lock();
            return true;
        }
    package->bundle = bundle;
    return Register(std::move(package));
}

// Unlike the overload above, this replaces a listed package of the same name.
bool Packages::Add(PackageData data)
{
    auto package = std::make_shared<Package>();
    package->data = std::move(data);
    return Register(std::move(package));
}

void Packages::Remove(std::string_view name)
{
    for(Entry &entry : entries)
        if(entry.name == name)
            entry.held.reset();
    // Comes after the release above: a package without other holders has expired by now and its
    // entry goes, while one in use stays listed, so that Add can take it up again.
    std::erase_if(entries, [](const Entry &entry) { return entry.package.expired(); });
}

bool Packages::Has(std::string_view name)
{
    return std::any_of(entries.begin(), entries.end(), [&](const Entry &entry) { return entry.name == name && entry.held; });
}

void Packages::SetSource(std::function<void(std::string_view)> value) { source = std::move(value); }

// ---- components ----

void Packages::SetClass(std::string_view url, Maker maker) { Classes()[std::string(url)] = std::move(maker); }

std::unique_ptr<Component> Packages::Create(std::string_view url)
{
    const FoundComponent found = Look(url);
    if(!found)
    {
        Log::Error("no loaded package has the component \"{0}\"", url);
        return nullptr;
    }
    // The URL is the full one even if a bare name was asked for: "Shop" found in "Main" gives
    // "Main/Shop", the form under which classes are registered.
    Parts parts{found.Url(), *found.data, found.package, {}, {}, {}, {}};
    const auto own = Classes().find(parts.url);
    for(const ElementData &element : found.data->elements)
    {
        std::unique_ptr<Object> made = MakeElement(element);
        // Without a registered class, or for a part without a name, the empty holder is accepted
        // and building goes on.
        if(own != Classes().end() && !element.name.empty() && IsMissing(element, *made)) // the class has a field for it
        {
            Log::Error("\"{0}\" cannot be built without its part {1}", parts.url, element.name);
            return nullptr;
        }
        // Nested parts are listed too, so that a part has the same index here as its element. The
        // pointer is taken before ownership moves to the roots or to a parent.
        parts.children.push_back(made.get());
        if(element.parent < 0)
            parts.roots.push_back(std::move(made));
        else
            parts.Child<Component>(element.parent).AddChild(std::move(made));
    }

    std::unique_ptr<Component> component;
    if(own != Classes().end())
        component = own->second(parts);
    else if(found.data->kind == Kind::Button)
        component = std::make_unique<Button>(parts);
    else if(found.data->kind == Kind::Label)
        component = std::make_unique<Label>(parts);
    else if(found.data->kind == Kind::ProgressBar)
        component = std::make_unique<ProgressBar>(parts);
    else
        component = std::make_unique<Component>(parts);
    return component;
}

// The result does not keep the package alive, so it must not be used after the package is freed.
const ComponentData *Packages::FindComponent(std::string_view url) { return Look(url).data; }

Sprite Packages::FindPicture(std::string_view url)
{
    return Search(url, [](const std::shared_ptr<const Package> &package, std::string_view name) {
        const auto place = package->pictures.find(name);
        return place == package->pictures.end() ? Sprite() : Sprite(package, *place->second);
    });
}
}
