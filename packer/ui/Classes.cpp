/*
 * Turns the components that were read into C++ source text under the ui folder: a header with a
 * class for each component, sixteen Classes files with the constructors, and Binders.h and
 * Binders.cpp, which tie the classes to their packages at run time. AddClass must have run for all
 * components first, because it fills the chunks and the uses table that WriteConstructors and
 * WriteBinders then put out. RemoveOldFiles comes last, since it deletes what the earlier steps
 * did not record in written. WritePackageNames stands apart and leaves two .inc fragments in the
 * same folder.
 */
#include "packer/ui/Classes.h"
#include "engine/base/Text.h"
#include "packer/Cache.h"
#include <algorithm>
#include <array>
#include <filesystem>
#include <set>

namespace fs = std::filesystem;
using gui::Kind;

static constexpr int chunks = 16; // number of files with constructors; packer/CMakeLists.txt expects the same number

// Makes a name usable inside a C++ identifier: "ok-button 2" becomes "ok_button_2". A leading
// digit may stay because the callers put UI_ or m_ in front. The cast is needed because isalnum is
// undefined for negative values, which bytes of UTF-8 text can be where char is signed.
static std::string Identifier(std::string name)
{
    for(char &c : name)
        if(!std::isalnum(static_cast<unsigned char>(c)))
            c = '_';
    return name;
}

static std::string ClassOf(const Component &component) { return component.package + "::UI_" + Identifier(component.name); }

static std::string HeaderOf(const Component &component) { return "ui/" + component.package + "/UI_" + Identifier(component.name) + ".h"; }

namespace
{
// A member of a generated class. It is declared as the reference "type &name" and initialised with
// the expression in value.
struct Field
{
    std::string type, name, value;
};
}

// The toolkit's class for each kind of element, and its header.
static std::pair<const char *, const char *> ClassOf(Kind kind)
{
    // There is no default, so that a compiler can warn when a new Kind is not handled here.
    // Kind::Component leaves the switch for the return at the end.
    switch(kind)
    {
    case Kind::Button:
        return {"gui::Button", "Button"};
    case Kind::Label:
        return {"gui::Label", "Button"};
    case Kind::ProgressBar:
        return {"gui::ProgressBar", "Button"};
    case Kind::Image:
        return {"gui::Image", "Picture"};
    case Kind::Loader:
        return {"gui::Loader", "Picture"};
    case Kind::Graph:
        return {"gui::Graph", "Picture"};
    case Kind::MovieClip:
        return {"gui::MovieClip", "Picture"};
    case Kind::Text:
        return {"gui::Text", "Text"};
    case Kind::RichText:
        return {"gui::RichText", "Text"};
    case Kind::TextInput:
        return {"gui::TextInput", "Text"};
    case Kind::List:
        return {"gui::List", "List"};
    case Kind::Component:
        break;
    }
    return {"gui::Component", "Component"};
}

// Collects the members in the order controllers, elements, transitions, and adds the headers they
// need to the caller's set. The index written into the code is the position in the component's
// data, so unnamed elements still count: if element 0 has no name and element 1 is the text
// "title", the result is m_title with parts.Child<gui::Text>(1).
static std::vector<Field> FieldsOf(const Component &component, std::set<std::string> &headers)
{
    std::vector<Field> fields;
    std::set<std::string> names;
    const auto add = [&](const std::string &name, const std::string &type, const std::string &value, const Node &node) {
        // Compares the names after Identifier, so "ok-button" and "ok_button" clash. The set is
        // shared by the three loops because their results become members of one class.
        if(!names.insert(Identifier(name)).second)
            node.Fail(Format("\"{0}\": a child, controller or transition of {1} is called so already", name, component.Url()));
        fields.push_back({type, "m_" + Identifier(name), value});
    };
    const gui::ComponentData &data = component.data;
    for(std::size_t i = 0; i < data.controllers.size(); ++i)
    {
        add(data.controllers[i].name, "gui::Controller", Format("parts.GetController({0})", i), component.node);
        headers.insert("engine/gui/Controller.h");
    }
    for(std::size_t i = 0; i < data.elements.size(); ++i)
    {
        if(data.elements[i].name.empty())
            continue;
        // extras runs parallel to elements. Where it has a type, the element shows another
        // component and the field gets that component's generated class instead of the toolkit's.
        const Component *type = component.extras[i].type;
        const auto [own, header] = ClassOf(data.elements[i].kind);
        const std::string name = type ? ClassOf(*type) : own;
        headers.insert(type ? HeaderOf(*type) : Format("engine/gui/{0}.h", header));
        add(data.elements[i].name, name, Format("parts.Child<{0}>({1})", name, i), component.extras[i].node);
    }
    for(std::size_t i = 0; i < data.transitions.size(); ++i)
    {
        add(data.transitions[i].name, "gui::Transition", Format("parts.GetTransition({0})", i), component.node);
        headers.insert("engine/gui/Transition.h");
    }
    return fields;
}

static std::string Include(const std::set<std::string> &headers)
{
    std::string text;
    for(const std::string &header : headers)
        text += "#include \"" + header + "\"\n";
    return text;
}

// An FNV-1a hash of the URL, which relies on unsigned arithmetic wrapping around. It depends on
// nothing but the URL, so a component stays in the same Classes file from run to run, and adding
// another one leaves the remaining chunks as they were.
static int ChunkOf(const std::string &url)
{
    unsigned sum = 2166136261;
    for(const char c : url)
        sum = (sum ^ static_cast<unsigned char>(c)) * 16777619;
    return int(sum % chunks);
}

namespace
{
class ClassWriter
{
public:
    explicit ClassWriter(std::string folder) : folder(std::move(folder)) {}
    void AddClass(const Component &component); // writes its header
    void WriteConstructors();
    void WriteBinders(const std::vector<PackageInfo> &packages);
    void RemoveOldFiles() const;

private:
    // One Classes file in the making. It is kept in memory until WriteConstructors, because its
    // includes must stand above the constructors and later components may still add to both.
    struct Chunk
    {
        std::set<std::string> headers = {"engine/gui/Package.h"};
        std::string constructors;
        std::map<std::string, std::string> bindings; // by package
    };
    // Output has to pass through here: a file in the ui folder that is missing from written is
    // removed at the end, unless it is an .inc file.
    void Write(const std::string &file, const std::string &text)
    {
        WriteChanged(folder + "/" + file, text);
        written.insert(fs::path(folder) / file);
    }

    std::string folder;
    std::array<Chunk, chunks> files;
    std::map<std::string, std::set<std::string>> uses; // for each package, those whose classes its components show
    std::set<fs::path> written;
};
}

void ClassWriter::AddClass(const Component &component)
{
    const auto [base, baseHeader] = ClassOf(component.data.kind);
    std::set<std::string> headers = {Format("engine/gui/{0}.h", baseHeader)};
    // FieldsOf also adds to headers, so it must run before Include turns them into text below. The
    // bare braces in the templates count on Format replacing numbered places such as {0} and
    // nothing else.
    const std::vector<Field> fields = FieldsOf(component, headers);
    const std::string name = "UI_" + Identifier(component.name), whole = ClassOf(component);

    std::string text = Format("// Made of {0}\n#pragma once\n{1}\nnamespace {2}\n{\nclass {3} : public {4}\n{\npublic:\n",
                              component.node.source->shown, Include(headers), component.package, name, base);
    text += Format("    static constexpr const char *URL = \"{0}\";\n", component.Url());
    text += Format("    static std::unique_ptr<{0}> CreateInstance();       // nothing while its package is not loaded\n", name);
    text += Format("    explicit {0}(gui::Parts &parts);\n", name);
    if(!fields.empty())
        text += "\n";
    // The members are references, so the constructor must initialise them. The loop for the
    // initialisers further down walks the same vector, which keeps their order equal to the order
    // of declaration.
    for(const Field &field : fields)
        text += Format("    {0} &{1};\n", field.type, field.name);
    Write(HeaderOf(component), text + "};\n}\n");

    Chunk &chunk = files[ChunkOf(component.Url())];
    chunk.headers.insert(HeaderOf(component));
    chunk.constructors += Format("\n{0}::{1}(gui::Parts &parts)\n    : {2}(parts)", whole, name, base);
    for(const Field &field : fields)
        chunk.constructors += Format(",\n      {0}({1})", field.name, field.value);
    chunk.constructors += Format("\n{\n}\n\nstd::unique_ptr<{0}> {0}::CreateInstance()\n{\n    return Created<{0}>();\n}\n", whole);
    chunk.bindings[component.package] += Format("        gui::Packages::SetClass({0}::URL, Make<{0}>);\n", whole);
    // Notes direct use of other packages and leaves out the component's own. Uses of uses are
    // followed at run time by the generated BindUIClasses.
    for(const Component::Extra &extra : component.extras)
        if(extra.type && extra.type->package != component.package)
            uses[component.package].insert(extra.type->package);
}

void ClassWriter::WriteConstructors()
{
    // Writes a file for empty chunks too: the build expects a fixed number of them, and
    // Binders.cpp calls BindClasses0 to BindClasses15 without asking which have content.
    for(int i = 0; i < chunks; ++i)
    {
        // Both templates are maybe_unused because an empty chunk calls neither. Created casts
        // without a check, so it relies on the URL having been tied to T by SetClass before; a
        // null result of Create stays null.
        std::string text = Include(files[i].headers) + R"(
template<class T> [[maybe_unused]] static std::unique_ptr<gui::Component> Make(gui::Parts &parts)
{
    return std::make_unique<T>(parts);
}

template<class T> [[maybe_unused]] static std::unique_ptr<T> Created()
{
    return std::unique_ptr<T>(static_cast<T *>(gui::Component::Create(T::URL).release()));
}
)";
        text += files[i].constructors + Format("\nvoid BindClasses{0}(std::string_view package)\n{\n", i);
        for(const auto &[package, lines] : files[i].bindings)
            text += Format("    if(package == \"{0}\")\n    {\n{1}    }\n", package, lines);
        // Without bindings the parameter would be unused and could raise a warning in the
        // generated file.
        if(files[i].bindings.empty())
            text += "    (void)package;\n";
        Write(Format("ui/Classes{0}.cpp", i), text + "}\n");
    }
}

void ClassWriter::WriteBinders(const std::vector<PackageInfo> &packages)
{
    std::string header = R"(#pragma once
#include <string_view>

// Ties the classes of a UI package to its components: once, before any of them is built.
// False: there is no such package.
bool BindUIClasses(std::string_view package);
)";
    std::string calls, declarations, rows, binders;
    for(int i = 0; i < chunks; ++i)
    {
        declarations += Format("void BindClasses{0}(std::string_view package);\n", i);
        calls += Format("    BindClasses{0}(package);\n", i);
    }
    for(const PackageInfo &package : packages)
    {
        header += Format("\nnamespace {0}\n{\nstruct {0}Binder\n{\n    static void BindAll();\n};\n}\n", package.name);
        binders += Format("\nvoid {0}::{0}Binder::BindAll()\n{\n    BindUIClasses(\"{0}\");\n}\n", package.name);
        std::string others;
        // Joins the names with spaces, which the generated code splits again with an
        // istringstream. A package that uses no other gets an empty list.
        for(const std::string &other : uses[package.name])
            others += (others.empty() ? "" : " ") + other;
        rows += Format("    {\"{0}\", \"{1}\"},\n", package.name, others);
    }
    Write("ui/Binders.h", header);
    // The generated BindUIClasses marks a package as bound before it goes on to the packages it
    // uses. That ends cycles: if A uses B and B uses A, binding A binds B, which asks for A again
    // and gets true at once.
    Write("ui/Binders.cpp", R"(#include "ui/Binders.h"
#include <sstream>
#include <string>

)" + declarations + R"(
namespace
{
struct Package
{
    const char *name, *uses;        // uses: packages whose components it shows
    bool bound = false;
};
Package packages[] = {
)" + rows + R"(};
}

static void Bind(std::string_view package)
{
)" + calls + R"(}

bool BindUIClasses(std::string_view name)
{
    for(Package &package : packages)
        if(package.name == name)
        {
            if(package.bound)
                return true;
            package.bound = true;
            Bind(name);
            std::istringstream others(package.uses);
            for(std::string other; others >> other;)
                BindUIClasses(other);
            return true;
        }
    return false;
}
)" + binders);
}

// Clears away what belongs to components that were renamed or deleted. The .inc files are spared
// because WritePackageNames writes them without entering them in written.
void ClassWriter::RemoveOldFiles() const
{
    for(const fs::directory_entry &file : fs::recursive_directory_iterator(folder + "/ui"))
        if(file.is_regular_file() && file.path().extension() != ".inc" && !written.contains(file.path()))
            fs::remove(file.path());
}

void WriteClasses(const std::string &folder, const std::vector<const Component *> &components, const std::vector<PackageInfo> &packages)
{
    ClassWriter writer(folder);
    for(const Component *component : components)
        writer.AddClass(*component);
    writer.WriteConstructors();
    writer.WriteBinders(packages);
    writer.RemoveOldFiles();
}

void WritePackageNames(const std::string &folder, const std::vector<PackageInfo> &packages)
{
    // One loop fills both texts, so the entry at a given position in the names and in the rows is
    // the same package.
    std::string names, rows;
    for(const PackageInfo &package : packages)
    {
        names += Format("    {0},\n", package.name);
        rows += Format("    {\"{0}\", \"{1}\"},\n", package.name, package.bundle);
    }
    WriteChanged(folder + "/ui/PackageNames.inc", names);
    WriteChanged(folder + "/ui/PackageRows.inc", rows);
}
