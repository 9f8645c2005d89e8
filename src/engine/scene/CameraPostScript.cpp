/*
 * Asks two events for silhouettes, draws each one alone into a stencil picture and blends its
 * outline or highlight into a shared result, which is laid over the current target at the end.
 * Outlines go first, so highlights lie over them. The stencil picture is reused, so each
 * silhouette must be composited before the next is drawn.
 */
#include "engine/scene/CameraPostScript.h"
#include "engine/graphics/FullScreenShader.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include <epoxy/gl.h>

namespace scene
{
// The outline is the blurred silhouette minus the sharp one. The highlight is the sharp silhouette, half transparent.
static const char *const fragmentShader = R"(
in vec2 place;
out vec4 result;
uniform sampler2D stencil, blurred;
uniform vec4 color;
uniform float outline;
void main()
{
    float inside = texture(stencil, place).a;
    float glow = min(2.0 * texture(blurred, place).a, 1.0) * (1.0 - inside);
    result = vec4(color.rgb, 1.0) * color.a * mix(0.5 * inside, glow, outline);
}
)";

CameraPostScript::CameraPostScript() = default;
CameraPostScript::~CameraPostScript() = default;

static void Fit(std::unique_ptr<RenderTarget> &target, int width, int height)
{
    if(!target || target->Result().width != width || target->Result().height != height)
        target = std::make_unique<RenderTarget>(width, height, true);
}

void CameraPostScript::OnRenderImage(const Camera &camera)
{
    CommandBuffer outlines, highlights;
    OutlineRenderEvent.Fire(outlines);
    HighLightRenderEvent.Fire(highlights);
    // Leaves before any target is made or cleared, so frames without silhouettes cost only the two
    // events.
    if(outlines.empty() && highlights.empty())
        return;
    const int width = int(camera.screen.x), height = int(camera.screen.y);
    Fit(stencilTex, width, height);
    Fit(result, width, height);
    result->Begin();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    for(const Silhouette &silhouette : outlines)
        Draw(silhouette, camera, true);
    for(const Silhouette &silhouette : highlights)
        Draw(silhouette, camera, false);
    result->End();

    canvas.Begin(width, height);
    canvas.Quad(result->Result(), {0, 0, camera.screen.x, camera.screen.y}, {0, 1, 1, -1}); // its first row is at the bottom
    canvas.End();
}

void CameraPostScript::Draw(const Silhouette &silhouette, const Camera &camera, bool outline)
{
    DrawStencil(*silhouette.node, camera);
    Composite(silhouette.color, outline);
}

void CameraPostScript::DrawStencil(const Node &node, const Camera &camera)
{
    // The copy stands directly under the root of a separate scene, so it takes the world values in
    // place of those relative to its former parent. It is destroyed after drawing, otherwise the
    // next silhouette would contain this one too.
    Node &copy = stencilScene.root.Add("silhouette");
    copy.mesh = node.mesh;
    copy.SetPosition(node.WorldPosition());
    copy.SetRotation(node.WorldRotation());
    copy.SetScale(node.WorldScale());

    stencilTex->Begin();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    stencilScene.Draw(camera);
    stencilTex->End();
    copy.Destroy();
}

void CameraPostScript::Composite(Color color, bool outline)
{
    if(!compositeMaterial)
    {
        compositeMaterial = std::make_unique<Shader>(fullScreenVertexShader, fragmentShader);
        blur = std::make_unique<Blur>();
    }
    const Texture &stencil = stencilTex->Result();
    // The default blurTime of 3 gives 12, and values outside 1 to 10 are clamped, so the range is
    // 4 to 40. A highlight binds the sharp stencil twice, because its outline factor of 0 removes
    // the glow from the mix.
    const Texture &blurred = outline ? blur->Apply(stencil, 4.f * float(std::clamp(blurTime, 1, 10))) : stencil;
    blurred.Bind(1);
    stencil.Bind(0);
    compositeMaterial->Use();
    compositeMaterial->Set("stencil", 0);
    compositeMaterial->Set("blurred", 1);
    compositeMaterial->Set("color", color.r, color.g, color.b, color.a);
    compositeMaterial->Set("outline", outline ? 1.f : 0.f);
    glBindVertexArray(0);
    glEnable(GL_BLEND);
    // The shader has already multiplied the colour by its alpha, so the source is added in full. A
    // highlight of alpha 1 thus covers half of what lies below.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}
}
