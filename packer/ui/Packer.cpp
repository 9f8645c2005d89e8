/*
 * Builds the UI bundles from the descriptions and pictures in the content folders. PackUI first
 * gives all descriptions to the Reader and collects the mistakes of every file. Only if there are
 * none does it generate the classes and let BundleWriter write packages, backgrounds and chests.
 * The writer notes the name of each bundle it writes, and Finish uses these names to clear out old
 * ones, so it has to run after all writing.
 */
#include "packer/ui/Packer.h"
#include "engine/base/Text.h"
#include "packer/ui/Classes.h"
#include "packer/ui/Table.h"
#include <algorithm>
#include <filesystem>
#include <functional>
#include <ostream>

namespace fs = std::filesystem;

namespace
{
struct PackageRow
{
    std::string package, bundle, pictures;
    static void Columns(auto &&column)
    {
        column("package", &PackageRow::package);
        column("bundle", &PackageRow::bundle);
        column("pictures", &PackageRow::pictures);
    }
};

struct NameRow
{
    std::string name, picture;
    static void Columns(auto &&column)
    {
        column("name", &NameRow::name);
        column("picture", &NameRow::picture);
    }
};
}

// "content/ui", as error messages name it
static std::string Shown(const fs::path &folder) { return folder.parent_path().filename() / folder.filename(); }

static std::vector<PackageInfo> ReadPackages(const std::vector<std::string> &folders)
{
    std::vector<PackageInfo> packages;
    for(const std::string &folder : folders)
        for(const PackageRow &row : ReadTable<PackageRow>(folder + "/packages.csv", Shown(folder) + "/packages.csv"))
        {
            // The pictures are a list of words. Only a cell that is exactly "own" sets alone.
            PackageInfo package{row.package, row.bundle, SplitWords(row.pictures)};
            package.alone = row.pictures == "own";
            packages.push_back(package);
        }
    return packages;
}

static std::vector<fs::path> FilesIn(const std::string &folder)
{
    // A folder that does not exist gives an empty list.
    std::vector<fs::path> files;
    if(fs::exists(folder))
        for(const fs::directory_entry &file : fs::recursive_directory_iterator(folder))
            if(IsSource(file, ".svg"))
                files.push_back(file.path());
    // Directories are listed in no fixed order. Sorting keeps the order of the components the same
    // on each computer.
    std::sort(files.begin(), files.end());
    return files;
}

// One description may stand for several components: data-names="CloseButton Btn_Cancel" for equal ones, data-colours="green blue" for one
// in each colour (GreenButton, BlueButton).
static void AddDescription(Reader &reader, const Drawings &drawings, const std::string &package, const fs::path &file,
                           const std::string &shown)
{
    const auto source = drawings.Read(file, shown);
    const pugi::xml_node root = source->xml.document_element();
    const std::vector<std::string> names = SplitWords(root.attribute("data-names").value()),
                                   colours = SplitWords(root.attribute("data-colours").value());
    // Adds one component under the given name. Each gets its own Source, parsed again from the
    // changed text, so the shared source stays as it was read.
    const auto copy = [&](const std::string &name, const std::string &from, const std::string &to) {
        auto variant = std::make_shared<Source>();
        variant->shown = shown;
        variant->text = source->text;
        // Only a colour at the end of a quoted name or alone in a class is replaced. From green to
        // blue, ribbon_green" becomes ribbon_blue" and class="green" becomes class="blue", but
        // "greenish" stays. Plain names pass two empty strings, which are equal, so nothing is
        // replaced for them.
        for(const char *place : {"_{0}\"", "class=\"{0}\""})
            for(std::size_t at = 0; from != to && (at = variant->text.find(Format(place, from), at)) != std::string::npos; at += to.size())
                variant->text.replace(at, Format(place, from).size(), Format(place, to));
        variant->xml.load_buffer(variant->text.data(), variant->text.size());
        reader.Add(package, variant, name);
    };
    for(const std::string &name : names)
        copy(name, "", "");
    // The file is written in its first colour. Button.svg with "green blue" gives GreenButton
    // unchanged and BlueButton with green replaced.
    for(const std::string &colour : colours)
        copy(char(std::toupper(colour[0])) + colour.substr(1) + std::string(file.stem()), colours[0], colour);
    // The name of the file counts only if the description gives neither names nor colours.
    if(names.empty() && colours.empty())
        reader.Add(package, source, file.stem());
}

// Runs one step and notes its mistake, so that one build reports the mistakes of all files.
static void Try(std::vector<std::string> &mistakes, const std::function<void()> &step)
{
    // Only a Mistake is noted here. Other exceptions go on to the caller and end the build.
    try
    {
        step();
    }
    catch(const Mistake &mistake)
    {
        mistakes.push_back(mistake.what());
    }
}

static void AddDescriptions(Reader &reader, const Drawings &drawings, const std::vector<PackageInfo> &packages, const std::string &place,
                            std::vector<std::string> &mistakes)
{
    // Each folder directly below this place is a package with the folder's name; loose files
    // beside them are skipped.
    for(const fs::directory_entry &folder : fs::directory_iterator(place))
    {
        if(!folder.is_directory())
            continue;
        const std::string package = folder.path().filename();
        // A missing row is noted, but the files of the package are still read so that their
        // mistakes show up in the same build.
        if(std::none_of(packages.begin(), packages.end(), [&](const PackageInfo &info) { return info.name == package; }))
            mistakes.push_back(Format("{0}/{1}: expected a row for this package in packages.csv", Shown(place), package));
        for(const fs::path &file : FilesIn(folder.path()))
            Try(mistakes,
                [&] { AddDescription(reader, drawings, package, file, Shown(place) + "/" + fs::relative(file, place).string()); });
    }
}

namespace
{
// Writes the bundles into one folder. What did not change comes from the cache.
class BundleWriter
{
public:
    BundleWriter(std::string folder, Cache &cache) : folder(std::move(folder)), cache(cache) {}
    void WritePackage(const PackageInfo &info, const std::vector<const Component *> &components, Sheet &sheet);
    void WriteBackgrounds(const std::string &content, const Drawings &drawings);
    void WriteChests(Drawings &drawings);
    // Call this last: the set of written names is complete only after every package, background
    // and chest.
    void Finish() { DeleteOldBundles(folder, "ui", written); }

private:
    void WritePicture(const std::string &name, const std::string &svg, Vec2 size, Vec2 pixels);
    // Only the set of names is locked, so that the pictures handled by ForAll can write their
    // files side by side. The name is noted even if the file did not have to change.
    void Write(const std::string &name, const Bytes &bundle)
    {
        WriteChanged(folder + "/" + name + ".bundle", bundle.data(), bundle.size());
        const std::lock_guard lock(mutex);
        written.insert(name);
    }

    std::string folder;
    Cache &cache;
    std::mutex mutex;
    std::set<std::string> written;
};
}

void BundleWriter::WritePackage(const PackageInfo &info, const std::vector<const Component *> &components, Sheet &sheet)
{
    gui::PackageData package{info.name, {}, {}, 0};
    // The components of all packages come in, and only those of this one are kept.
    for(const Component *component : components)
        if(component->package == info.name)
            package.components.push_back(component->data);
    std::map<std::string, Bytes> files;
    // The sheet gets both the package and the files, so the package is turned into bytes only
    // after this call.
    sheet.Finish(cache, package, files);
    files["package"] = gui::Write(package);
    // The cache key covers the format version and the name and fingerprint of each file. The map
    // is sorted by name, so equal files give an equal key.
    std::string content = Format("bundle {0} ", Bundle::Version);
    for(const auto &[name, bytes] : files)
        content += Format("{0} {1} ", name, Fingerprint({reinterpret_cast<const char *>(bytes.data()), bytes.size()}));
    Write(info.bundle, cache.Get(Fingerprint(content), [&] { return Bundle::Pack(files); }));
}

// The size is the area of the drawing in its own units, and pixels is the size of the picture made
// from it. The bundle has a lower-case name, while the picture inside keeps its name as given.
void BundleWriter::WritePicture(const std::string &name, const std::string &svg, Vec2 size, Vec2 pixels)
{
    Write(ToLower(name), cache.Get(Fingerprint(Format("background {0} {1} ", Bundle::Version, name) + svg), [&] {
        return Bundle::Pack({{name, Rasterise(svg, {0, 0, size.x, size.y}, int(pixels.x), int(pixels.y)).Pack()}});
    }));
}

// Each background has its own bundle, so that only the visible one is loaded. Home screens also have a small picture of their middle:
// Home_CornerShop and Small_CornerShop.
void BundleWriter::WriteBackgrounds(const std::string &content, const Drawings &drawings)
{
    const std::vector<fs::path> backgrounds = FilesIn(content + "/pictures/backgrounds");
    ForAll(backgrounds.size(), [&](std::size_t i) {
        const std::string name = backgrounds[i].stem(), home = "Home_";
        const auto source = drawings.Read(backgrounds[i], "content/pictures/backgrounds/" + name + ".svg");
        const Node root(*source, source->xml.document_element());
        // The third and fourth numbers are the width and height. A background gets one pixel for
        // each unit.
        const std::vector<float> box = root.Numbers("viewBox");
        if(box.size() != 4)
            root.Fail("expected <svg viewBox=\"0 0 1440 1920\">");
        RefuseOtherFonts(root);
        WritePicture(name, source->text, {box[2], box[3]}, {box[2], box[3]});
        // The whole background is put into an outer SVG that shows only a part of it, at half
        // size: 960 by 1052 units become 480 by 526 pixels. In a width of 1440 this leaves 240
        // units on either side.
        if(name.starts_with(home))
            WritePicture("Small_" + name.substr(home.size()),
                         "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"240 380 960 1052\">" + source->text + "</svg>", {960, 1052},
                         {480, 526});
    });
}

// Each opened chest also has its own bundle, at full size: chests/star_open is Large_star_open.
void BundleWriter::WriteChests(Drawings &drawings)
{
    // The drawings are looked up before ForAll starts, because Find is not const and may change
    // what Drawings knows.
    std::vector<std::pair<std::string, const Drawing *>> chests;
    for(const std::string &name : drawings.Names())
        if(name.starts_with("chests/") || name.starts_with("chest_"))
            chests.emplace_back("Large_" + fs::path(name).filename().string(), drawings.Find(name));
    ForAll(chests.size(), [&](std::size_t i) {
        const auto &[name, drawing] = chests[i];
        // Each chest becomes 576 pixels wide and keeps its proportions: one of 192 by 160 is
        // multiplied by 3 and becomes 576 by 480.
        WritePicture(name, drawing->svg, drawing->size, drawing->size * (576 / drawing->size.x));
    });
}

// Returns whether everything was packed; if not, the reasons are in messages. The folders in
// `more` are read in the same way as content/ui.
bool PackUI(const std::string &content, const std::string &bundles, const std::string &generated, std::ostream &messages,
            const std::vector<std::string> &more)
try
{
    std::vector<std::string> folders = {content + "/ui"};
    folders.insert(folders.end(), more.begin(), more.end());
    Drawings drawings(content + "/pictures");
    const std::vector<PackageInfo> packages = ReadPackages(folders);
    Reader reader(content, drawings, packages);
    std::vector<std::string> mistakes;
    for(const std::string &folder : folders)
        AddDescriptions(reader, drawings, packages, folder, mistakes);
    // Components may show others from any file, so they are read only after all descriptions have
    // been added.
    const std::vector<const Component *> components = reader.ReadAll(mistakes);
    if(mistakes.empty())
        Try(mistakes, [&] {
            WriteClasses(generated, components, packages);
            // The package names come from content/ui alone, without the packages of the other
            // folders.
            WritePackageNames(generated, ReadPackages({content + "/ui"}));
        });
    for(const std::string &mistake : mistakes)
        messages << mistake << '\n';
    // With any mistake the build stops here, before a bundle is written or deleted.
    if(!mistakes.empty())
        return false;

    reader.NeedAll();
    for(const NameRow &row : ReadTable<NameRow>(content + "/pictures/names.csv", "content/pictures/names.csv"))
        reader.Alias(row.name, row.picture);
    // The cache lies beside the folder of the bundles, not in it: for out/bundles it is
    // out/packed/cache/ui.
    Cache cache(bundles + "/../packed/cache/ui");
    BundleWriter writer(bundles, cache);
    for(const PackageInfo &info : packages)
        writer.WritePackage(info, components, reader.SheetOf(info.name));
    writer.WriteBackgrounds(content, drawings);
    writer.WriteChests(drawings);
    writer.Finish();
    // Comes after the last bundle, when the cache has been asked for everything that this build
    // uses.
    cache.Sweep();
    return true;
}
catch(const std::runtime_error &mistake)
{
    // Errors outside of Try end up here, such as those in a table or a background. The build then
    // stops at the first one, and as Finish is not reached, old bundles stay.
    messages << mistake.what() << '\n';
    return false;
}
