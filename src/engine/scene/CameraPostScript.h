#pragma once
#include "engine/base/Event.h"
#include "engine/graphics/Blur.h"
#include "engine/graphics/Canvas.h"
#include "engine/scene/Scene.h"

class RenderTarget;
class Shader;

namespace scene
{
// Reserved: nothing in the game uses this. A post effect that draws a soft outline around chosen meshes, or a highlight over them.
class CameraPostScript
{
public:
    struct Silhouette
    {
        const Node *node;
        Color color;
    };
    using CommandBuffer = std::vector<Silhouette>;

    CameraPostScript();
    ~CameraPostScript();

    Event<CommandBuffer &> OutlineRenderEvent, HighLightRenderEvent; // drawers add their silhouettes to the buffer
    int blurTime = 3;                                                // the outline's width, from 1 to 10

    // Draws over the window or the open RenderTarget. Call it after Scene::Draw with the same camera.
    void OnRenderImage(const Camera &camera);

private:
    void Draw(const Silhouette &silhouette, const Camera &camera, bool outline);
    void DrawStencil(const Node &node, const Camera &camera);
    void Composite(Color color, bool outline);

    Scene stencilScene;
    std::unique_ptr<RenderTarget> stencilTex, result; // of one silhouette, and of all
    std::unique_ptr<Blur> blur;
    std::unique_ptr<Shader> compositeMaterial;
    Canvas canvas;
};

// A drawer for one node's mesh. Its owner adds OnRenderEvent to one of the events above.
struct OutlineObject
{
    Weak<Node> node;
    Color lightColor{0.992f, 0.97f, 0.56f, 1};

    void OnRenderEvent(CameraPostScript::CommandBuffer &commandBuffer) const
    {
        if(node && node->mesh)
            commandBuffer.push_back({node.Get(), lightColor});
    }
};
}
