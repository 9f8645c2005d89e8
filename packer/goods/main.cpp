// Packs the goods, shelves and rooms of content/goods into one bundle, with their meshes, textures and structure.
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "packer/Cache.h"
#include "packer/goods/Labels.h"
#include "packer/goods/Meshes.h"
#include "packer/goods/Shapes.h"
#include <cstdio>
#include <filesystem>
#include <map>
#include <sstream>

using namespace scene;

// The largest change of a good's surface by simplifying, in units: less than half a pixel at the size at which a level shows the mesh.
static constexpr float nearError = 0.01f, farError = 0.013f;

namespace
{
// Collects the content of all files and writes it as one bundle. Models refer to meshes and
// textures by number, and to materials, textures and other models by name while reading. Names are
// looked up among what has been read so far, so the order of files and of the lists within them
// matters. Call AddFile for each file, then Pack once.
class Packer
{
public:
    explicit Packer(std::string folder) : folder(std::move(folder)) {}

    // Drawings and textures come first because parts and materials refer to them. Variants come
    // before the file's own content, which can therefore use their materials and models, but not
    // the other way round.
    void AddFile(const std::string &name)
    {
        const Json file = ReadJson(folder + "/" + name);
        const std::string where = "content/goods/" + name;
        const Fields fields(file, where);
        for(const Json &drawing : List(fields, "drawings"))
            AddDrawing(drawing, where);
        for(const Json &texture : List(fields, "textures"))
            AddTexture(Fields(texture, where));
        for(const Json &variant : List(fields, "variants"))
            AddVariant(fields.Need("template"), variant, where);
        AddContent(fields);
        fields.Find("series");
        fields.Done();
    }

    Bytes Pack()
    {
        // The numbers stored in the models are also the names in the bundle: texture 3 is the file
        // "3", and triangles 3 are "triangles 3". The names of textures are appended here, so a
        // second call would list them twice.
        models.meshes = meshes.meshes;
        models.triangles = meshes.triangles.size();
        models.textures = labels.pictures.size();
        for(const auto &[name, number] : labels.names)
            models.textureNames.push_back({name, number});
        std::map<std::string, Bytes> files = {{"models", records::Write(modelsVersion, models)}};
        for(std::size_t i = 0; i < labels.pictures.size(); ++i)
            files[std::to_string(i)] = labels.pictures[i].Pack();
        for(std::size_t i = 0; i < meshes.triangles.size(); ++i)
            files["triangles " + std::to_string(i)] = records::Write(modelsVersion, meshes.triangles[i]);
        return Bundle::Pack(files);
    }

private:
    static const Json &List(const Fields &fields, const char *word)
    {
        // A missing list counts as an empty one. The empty array is static because the method
        // returns a reference.
        static const Json nothing = Json::array();
        const Json *list = fields.Find(word);
        return list ? *list : nothing;
    }

    static std::string Name(const Fields &fields) { return fields.Get<std::string>("id"); }

    // Returns the file of the good itself, or the UI picture with the same name.
    std::string FindPicture(const std::string &name) const
    {
        if(const std::string own = folder + "/drawings/" + name + ".svg"; std::filesystem::exists(own))
            return own;
        const std::string pictures = folder + "/../pictures/";
        // A line "cup,food/mug" in names.csv leads from "cup" to icons/food/mug.svg. A name
        // without a line stands for itself, and a picture without a slash is taken from kit. The
        // comma in the comparison keeps "cup" from matching "cupboard". If several lines match,
        // the last one counts.
        std::string picture = name;
        std::istringstream names(ReadText(pictures + "names.csv"));
        for(std::string line; std::getline(names, line);)
            if(line.starts_with(name + ","))
                picture = line.substr(name.size() + 1);
        return pictures + (picture.find('/') == picture.npos ? "kit/" : "icons/") + picture + ".svg";
    }

    void AddDrawing(const Json &drawing, const std::string &file)
    {
        if(drawing.is_string())
            return labels.Draw(drawing, FindPicture(drawing), 1, 1);
        const Fields fields(drawing, file);
        const std::string name = Name(fields);
        const auto cut = fields.Get<std::vector<int>>("cut");
        if(cut.size() != 2)
            fields.Refuse("\"cut\" has not 2 numbers");
        labels.Draw(name, FindPicture(name), cut[0], cut[1]);
        fields.Done();
    }

    void AddTexture(const Fields &texture)
    {
        const Vec3 size = texture.Vector("size", Vec3(1));
        // Paint takes half the width and the full height, as for the label of a shape. If a name
        // is used twice, it then stands for the later texture.
        labels.names[Name(texture)] = labels.Paint(texture.Need("paint"), texture, size.x / 2, size.y);
        texture.Done();
    }

    // Returns -1 if the field is absent; a name that has not been read yet is refused.
    int Texture(const Fields &fields, const char *word) const
    {
        if(!fields.Has(word))
            return -1;
        const auto name = fields.Get<std::string>(word);
        const auto at = labels.names.find(name);
        if(at == labels.names.end())
            fields.Refuse("names an unknown texture \"" + name + "\"");
        return at->second;
    }

    // Leaves the call of Done to its callers, because a material in the list also has an "id",
    // which AddMaterial reads, while one written directly into a node does not.
    Material ReadMaterial(const Fields &fields) const
    {
        static const std::map<std::string, Material::Look> looks = {{"surface", Material::Look::Surface},
                                                                    {"flat", Material::Look::Flat},
                                                                    {"shadow", Material::Look::Shadow},
                                                                    {"gold", Material::Look::Gold},
                                                                    {"ice", Material::Look::Ice}};
        Material material;
        const auto look = looks.find(fields.Get<std::string>("look", "surface"));
        if(look == looks.end())
            fields.Refuse("has an unknown \"look\"");
        material.look = look->second;
        material.fade = fields.Get("fade", false);
        material.order = fields.Get("order", 0);
        material.texture = Texture(fields, "texture");
        material.mask = Texture(fields, "mask");
        const auto tiling = fields.Get<std::vector<float>>("tiling", {1, 1, 0, 0});
        if(tiling.size() != 4)
            fields.Refuse("\"tiling\" has not 4 numbers");
        material.tiling = Vec4(tiling[0], tiling[1], tiling[2], tiling[3]);
        material.color = fields.Colour("c");
        material.base = fields.Colour("base");
        material.shininess = fields.Get("gloss", 1.f);
        material.fill = fields.Get("fill", 1.f);
        material.thickness = fields.Get("thickness", 0.f);
        material.ground = fields.Get("ground", 1.f);
        material.depth = fields.Get("depth", 0.f);
        return material;
    }

    void AddMaterial(const Fields &fields)
    {
        models.materials.push_back({Name(fields), ReadMaterial(fields)});
        fields.Done();
    }

    void AddGood(const Json &json, const std::string &file)
    {
        const std::string where = file + ": " + Name(Fields(json, file));
        const Fields good(json, where);
        ModelData model;
        model.node.name = Name(good);
        model.title = good.Get<std::string>("name");
        model.series = good.Get<std::string>("series");
        model.width = good.Get<int>("w");
        model.height = good.Get<int>("h");
        model.gold = good.Get<bool>("gold");
        const std::array<Solid, 2> solids = BuildParts(good.Need("parts"), where, labels, good.Get("turn", 0.f));
        // "simplify" changes only the mesh seen from afar; the near one keeps its fixed error.
        // Goods do not go through MeshOf, so each gets a mesh of its own.
        model.node.mesh = meshes.Add(solids, true, {nearError, good.Get("simplify", farError)}, where);
        const MeshData &mesh = meshes.meshes[model.node.mesh];
        // A good stands on y = 0, centred in x: with "w" 2 and "h" 3 it may reach from -1 to 1 and
        // up to 3. Depth is not limited.
        if(mesh.low.x < -model.width / 2.f || mesh.high.x > model.width / 2.f || mesh.high.y > model.height)
            throw std::runtime_error(where + " is larger than its \"w\" and \"h\": x " + std::to_string(mesh.low.x) + " to " +
                                     std::to_string(mesh.high.x) + ", height " + std::to_string(mesh.high.y));
        good.Done();
        models.models.push_back(model);
    }

    void AddModel(const Json &json, const std::string &file)
    {
        const Fields fields(json, file);
        ModelData model;
        // Read once for the model and handed down, so the whole tree of nodes uses the same value.
        const bool turned = fields.Get("turned", false);
        model.node = ReadNode(json, file, turned);
        models.models.push_back(model);
    }

    NodeData ReadNode(const Json &json, const std::string &file, bool turned)
    {
        const std::string name = Fields(json, file).Get<std::string>("id");
        const Fields fields(json, file + ": " + name);
        NodeData node;
        // Copies the whole node, including its children and boxes, and the fields below then
        // change the copy. Only models that are already stored can be found, so a model cannot be
        // like itself.
        if(fields.Has("like"))
            node = FindModel(fields).node;
        node.name = name;
        fields.Find("id");
        fields.Find("turned");
        // These fields are set even if they are absent, so a copied node does not keep its
        // visibility, layer or placement. Material and mesh stay unless they are given, and a box
        // is added to the copied ones.
        node.active = !fields.Get("hidden", false);
        node.layer = FindLayer(fields);
        node.position = fields.Vector("at");
        node.rotation = fields.Vector("rot");
        node.scale = fields.Vector("scale", Vec3(1));
        if(const Json *material = fields.Find("material"))
            node.material = FindMaterial(fields, *material);
        if(const Json *parts = fields.Find("parts"))
            node.mesh = MeshOf(*parts, turned, fields.Get("simplify", 0.f), fields.where);
        if(fields.Has("box"))
            node.boxes.push_back({fields.Vector("boxAt"), fields.Vector("box")});
        for(const Json &json : List(fields, "children")) // one of the same name takes the place of a copied child
        {
            NodeData child = ReadNode(json, file, turned);
            // The new child replaces the copied one completely, with its own children; nothing is
            // merged. Without "like", children of the same name stand side by side.
            const auto copied = std::ranges::find(node.children, child.name, &NodeData::name);
            if(fields.Has("like") && copied != node.children.end())
                *copied = std::move(child);
            else
                node.children.push_back(std::move(child));
        }
        fields.Done();
        return node;
    }

    // Goods can be found as well, since they are in the same list. If a name occurs twice, the
    // first model counts. The end of the method relies on Refuse not returning.
    const ModelData &FindModel(const Fields &fields) const
    {
        const auto name = fields.Get<std::string>("like");
        for(const ModelData &model : models.models)
            if(model.node.name == name)
                return model;
        fields.Refuse("is like the unknown \"" + name + "\"");
    }

    static int FindLayer(const Fields &fields)
    {
        static const std::map<std::string, int> layers = {{"default", 0}, {"UI", Layer::UI}, {"Target", Layer::Target}};
        const auto layer = layers.find(fields.Get<std::string>("layer", "default"));
        if(layer == layers.end())
            fields.Refuse("has an unknown \"layer\"");
        return layer->second;
    }

    Material FindMaterial(const Fields &fields, const Json &material) const
    {
        // A material may be written directly into the node instead of being named. It is then not
        // added to the list, so other nodes cannot refer to it.
        if(!material.is_string())
        {
            const Fields own(material, fields.where);
            const Material read = ReadMaterial(own);
            own.Done();
            return read;
        }
        for(const MaterialData &known : models.materials)
            if(known.name == material)
                return known.material;
        fields.Refuse("names an unknown material " + material.dump());
    }

    void AddContent(const Fields &fields)
    {
        // Materials come before the models that name them, and goods before the models that may be
        // like them.
        for(const Json &material : List(fields, "materials"))
            AddMaterial(Fields(material, fields.where));
        for(const Json &good : List(fields, "goods"))
            AddGood(good, fields.where);
        for(const Json &model : List(fields, "models"))
            AddModel(model, fields.where);
    }

    // Adds the template's content with every {word} replaced by the variant's value. A list replaces the whole string.
    void AddVariant(const Json &pattern, const Json &variant, const std::string &file)
    {
        std::string text = pattern.dump();
        for(const auto &[word, value] : variant.items())
        {
            // A string value is inserted wherever its word appears, even inside a longer string:
            // with "id" = "red", "bottle {id}" becomes "bottle red". Other values replace the
            // quotes too, so "{n}" becomes the number 3, while "box {n}" stays as it is.
            const std::string from = value.is_string() ? "{" + word + "}" : "\"{" + word + "}\"";
            const std::string to = value.is_string() ? value.get<std::string>() : value.dump();
            // The search goes on behind the inserted text, so a value that contains its own word
            // does not cause an endless loop.
            for(std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
                text.replace(at, from.size(), to);
        }
        const Json content = Json::parse(text);
        const Fields fields(content, file + ": variant " + Name(Fields(variant, file)));
        AddContent(fields);
        fields.Done();
    }

    // Nodes with equal parts share one mesh.
    int MeshOf(const Json &parts, bool turned, float error, const std::string &where)
    {
        // The text of the parts and `turned` form the key. The error does not belong to it, so the
        // first node with these parts decides how far the shared mesh is simplified.
        const auto [known, isNew] = meshNumbers.try_emplace({parts.dump(), turned});
        if(isNew)
            known->second = meshes.Add(BuildParts(parts, where, labels), turned, {error, error}, where);
        return known->second;
    }

    const std::string folder;
    ModelsData models;
    Meshes meshes;
    // Shared by all goods and nodes, so label numbers are unique across the bundle.
    Labels labels;
    std::map<std::pair<std::string, bool>, int> meshNumbers;
};
}

// Needs two arguments: the content folder, and the folder for the bundle.
int main(int, char **arguments)
try
{
    const std::string folder = std::string(arguments[1]) + "/goods";
    std::vector<std::string> files;
    for(const auto &file : std::filesystem::directory_iterator(folder))
        if(IsSource(file, ".json"))
            files.push_back(file.path().filename());
    // The file system gives no fixed order. Sorting makes the numbers of meshes and textures
    // repeatable, and lets a file refer to names from files that sort before it.
    std::sort(files.begin(), files.end());

    Packer packer(folder);
    for(const std::string &file : files)
        packer.AddFile(file);
    // The bundle is packed completely before anything is written, so an exception while reading or
    // packing leaves an existing bundle as it was.
    const Bytes bundle = packer.Pack();
    WriteChanged(std::string(arguments[2]) + "/goods.bundle", bundle.data(), bundle.size());
}
catch(const std::exception &error)
{
    // The messages carry the file and mostly the name of the entry, and the exit code 1 tells the
    // caller that packing failed.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
