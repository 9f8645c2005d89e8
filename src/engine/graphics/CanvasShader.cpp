/*
 * Assembles the GLSL program for one set of CanvasNeeds. The vertex stage is fixed and passes
 * texture place, colour and mode values on; the fragment stage is put together as text from the
 * pieces that are needed. Texture, distance, tint, grey, shape and mask steps work on one colour
 * in turn, so their order matters.
 */
#include "engine/graphics/CanvasShader.h"
#include "engine/graphics/Shader.h"
#include <string>

// Positions are in pixels from the upper left corner: with a size of 200 x 100, (50, 25) becomes
// (-0.5, 0.5).
static const char *const vertexShader = R"(
uniform vec2 size;
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 extra;
layout(location = 4) in uvec4 mode;
out vec2 place;
out vec4 tint;
flat out vec4 edge;
flat out uvec4 how;
out vec2 pixel;
void main()
{
    pixel = position;
    gl_Position = vec4(position.x / size.x * 2.0 - 1.0, 1.0 - position.y / size.y * 2.0, 0.0, 1.0);
    place = uv;
    tint = color;
    edge = extra;
    how = mode;
}
)";

// Cover gives 0.5 on the outline itself. For a circle of radius 10 and a point 12 from its centre,
// away is 1.2 * 0.2 / 0.12 = 2.
static const char *const shapeShader = R"(
in vec2 pixel;
uniform vec4 turn, shape;
uniform vec2 shift, edgeWidth;
float Cover()
{
    vec2 q = vec2(turn.x * pixel.x + turn.z * pixel.y, turn.y * pixel.x + turn.w * pixel.y) + shift;
    float away;
    if(shape.w != 0.0)
    {
        float from = length(q / shape.xy);
        away = from * (from - 1.0) / max(length(q / (shape.xy * shape.xy)), 0.000001);
    }
    else
    {
        vec2 e = abs(q) - shape.xy + shape.z;
        away = length(max(e, 0.0)) + min(max(e.x, e.y), 0.0) - shape.z;
    }
    return clamp(0.5 - edgeWidth.y * away * edgeWidth.x, 0.0, 1.0);
}
)";

// All corners of a triangle have the same texture, so all its pixels take the same branch and texture() is well defined.
static std::string FragmentShader(const CanvasNeeds &needs)
{
    std::string text = "in vec2 place; in vec4 tint; flat in vec4 edge; flat in uvec4 how; out vec4 result;\n";
    for(int i = 0; i < needs.textures; ++i)
        text += "uniform sampler2D t" + std::to_string(i) + ";\n";
    if(needs.shape)
        text += shapeShader;
    text += "void main()\n{\n    vec4 c = vec4(1.0);\n";
    // A how.x without a texture leaves c white, so that the tint alone gives the colour.
    for(int i = 0; i < needs.textures; ++i)
        text +=
            (i ? "    else if(how.x == " : "    if(how.x == ") + std::to_string(i) + "u) c = texture(t" + std::to_string(i) + ", place);\n";
    if(needs.distance)
        text += R"(
    if(how.y == 1u)
    {
        float blur = max(fwidth(c.r) * 0.7, edge.y) + 0.0001;
        c = vec4(smoothstep(edge.x - blur, edge.x + blur, c.r));
    })";
    text += "\n    c *= tint;\n";
    if(needs.grey)
        text += "    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), 0.85 * float(how.z) / 255.0);\n";
    if(needs.shape)
        text += "    c *= Cover();\n";
    // Comes last, so that the test sees the alpha after tint and shape.
    if(needs.mask)
        text += "    if(c.a < 0.5) discard;\n";
    return text + "    result = c;\n}\n";
}

std::unique_ptr<Shader> MakeShader(const CanvasNeeds &needs)
{
    auto shader = std::make_unique<Shader>(vertexShader, FragmentShader(needs));
    shader->Use();
    // Sampler number i reads texture unit i, so the textures must be bound in that order.
    for(int i = 0; i < needs.textures; ++i)
        shader->Set(("t" + std::to_string(i)).c_str(), i);
    return shader;
}
