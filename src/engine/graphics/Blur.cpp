/*
 * Blurs with a bell curve in two passes through small targets: Apply first runs Pass sideways from
 * the picture into one target, then upright from there into the other and returns that one. Both
 * targets are kept between calls and are remade together when the wanted size changes.
 */
#include "engine/graphics/Blur.h"
#include "engine/graphics/FullScreenShader.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>

static constexpr int smaller = 4;

// Each sample is taken between two pixels, so that the texture filter averages both.
static const char *const fragmentShader = R"(
in vec2 place;
out vec4 result;
uniform sampler2D picture;
uniform vec2 direction;
uniform float width;
void main()
{
    vec4 sum = texture(picture, place);
    float weights = 1.0;
    for(float i = 1.5; i < 2.5 * width; i += 2.0)
    {
        float weight = 2.0 * exp(-0.5 * i * i / (width * width));
        sum += weight * (texture(picture, place + i * direction) + texture(picture, place - i * direction));
        weights += 2.0 * weight;
    }
    result = sum / weights;
}
)";

Blur::Blur() : shader(std::make_unique<Shader>(fullScreenVertexShader, fragmentShader)) { glGenVertexArrays(1, &array); }
Blur::~Blur() { glDeleteVertexArrays(1, &array); }

const Texture &Blur::Apply(const Texture &picture, float radius)
{
    const int width = std::max(1, picture.width / smaller), height = std::max(1, picture.height / smaller);
    if(!first || first->Result().width != width || first->Result().height != height)
    {
        first = std::make_unique<RenderTarget>(width, height, false);
        second = std::make_unique<RenderTarget>(width, height, false);
    }
    // With blending left on, a pass would mix with what the target held before.
    glDisable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(array);
    shader->Use();
    // The first step is one pixel of the picture, the second one row of the reduced target. For
    // radius 16 the widths are therefore 8 and 8 / 4 = 2.
    const float sigma = radius / 2;
    Pass(picture, *first, 1 / float(picture.width), 0, sigma); // at full height; the next pass reduces it
    Pass(first->Result(), *second, 0, 1 / float(height), sigma / smaller);
    glBindVertexArray(0);
    return second->Result();
}

void Blur::Pass(const Texture &from, RenderTarget &to, float stepX, float stepY, float width)
{
    to.Begin();
    from.Bind(0);
    shader->Set("picture", 0);
    shader->Set("direction", stepX, stepY);
    // At 0.5 the shader's loop does not run and the picture is just copied; at 20 it runs 25
    // times.
    shader->Set("width", std::clamp(width, 0.5f, 20.f));
    glDrawArrays(GL_TRIANGLES, 0, 3);
    to.End();
}
