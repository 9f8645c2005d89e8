/*
 * Plays effects from the real bundle by stepping them by hand, and judges them by the quads they
 * would draw and by whether they are over. The fixture loads the bundle before each test. Effects
 * are stepped directly, except at the end, where a scene owns them and has to remove them when
 * they are over.
 */
#include "engine/graphics/Effect.h"
#include "engine/assets/Bundle.h"
#include "engine/scene/Scene.h"
#include <algorithm>
#include <gtest/gtest.h>

class EffectTest : public testing::Test
{
protected:
    EffectTest() { Effect::Load(Bundle::Load(CONTENT_DIR "/particleeffect.bundle")); }

    static std::vector<Effect::Quad> Look(const Effect &effect)
    {
        std::vector<Effect::Quad> quads;
        effect.Collect(quads);
        return quads;
    }
    // Returns the seconds played. A result of at least most means that the effect had not ended by
    // then.
    static float Until(Effect &effect, float most = 20)
    {
        float time = 0;
        for(; !effect.Over() && time < most; time += 1.f / 60)
            effect.Step(1.f / 60);
        return time;
    }
};

TEST_F(EffectTest, EndsWhenItsLastParticleIsGone)
{
    Effect coins("CoinFX");
    EXPECT_FALSE(coins.Over());
    const float time = Until(coins);
    EXPECT_GT(time, 0.2f);
    EXPECT_LT(time, 2);
    coins.Play();
    EXPECT_FALSE(coins.Over());

    Effect air("HomeFX"); // goes on until somebody stops it
    EXPECT_GE(Until(air, 30), 30);
    EXPECT_FALSE(Look(air).empty());
    air.Stop();
    EXPECT_LT(Until(air), 12);
}

TEST_F(EffectTest, LooksTheSameAtEveryFrameRate)
{
    const auto play = [](int steps) {
        Effect effect("OpenChestStar", 7);
        // Both play half a second, once in 5 steps of 0.1 s and once in 200 steps of 0.0025 s.
        for(int i = 0; i < steps; ++i)
            effect.Step(0.5f / float(steps));
        return Look(effect);
    };
    const auto slow = play(5), quick = play(200);
    // The loop below walks both lists with one index, so they must be equally long.
    ASSERT_EQ(slow.size(), quick.size());
    ASSERT_GT(slow.size(), 20u);
    for(std::size_t i = 0; i < slow.size(); ++i)
    {
        EXPECT_LT((slow[i].at - quick[i].at).Length(), 0.5f);
        EXPECT_NEAR(slow[i].color.a, quick[i].color.a, 0.01f);
    }
}

TEST_F(EffectTest, WaitsForTheGameToPlayItsParts)
{
    Effect firework("FireworksEff");
    firework.Step(1);
    EXPECT_TRUE(Look(firework).empty());
    EXPECT_FALSE(firework.Over());
    firework.Play("Explosion");
    firework.Step(0.1f);
    const std::size_t one = Look(firework).size();
    EXPECT_GT(one, 0u);
    firework.Play("ExplosionFlash");
    firework.Step(0.02f);
    EXPECT_GT(Look(firework).size(), one);
    Until(firework);
    EXPECT_TRUE(firework.Over());
}

TEST_F(EffectTest, LeavesATrailWhereTheGameMovesIt)
{
    Effect trail("Trailing");
    ASSERT_TRUE(trail.Moves());
    // The effect moves from 0 to 1000 in 0.22 s, and its quads must be spread along that way, not
    // gathered at its end.
    for(int i = 0; i <= 10; ++i)
        trail.Step(0.02f, {float(i) * 100, 0});
    // With no quads at all these values stay as they are, and both checks fail.
    float low = 1000, high = 0;
    for(const Effect::Quad &quad : Look(trail))
    {
        low = std::min(low, quad.at.x);
        high = std::max(high, quad.at.x);
    }
    EXPECT_LT(low, 300);
    EXPECT_GT(high, 800);
}

TEST_F(EffectTest, AMissingOneIsOverAtOnce)
{
    Effect none("NoSuchEffect");
    none.Play();
    none.Step(0.1f);
    none.SetSkin("star");
    EXPECT_TRUE(none.Over());
    EXPECT_TRUE(Look(none).empty());

    scene::Scene world;
    // Weak pointers turn false when the scene destroys the node. The unknown effect has to go in
    // the first step, the coins within the 3 seconds that follow.
    const Weak<scene::Node> missing = world.Play("NoSuchEffect", {}), burst = world.Play("CoinFX", {});
    world.Step(0.01f);
    EXPECT_FALSE(missing);
    EXPECT_TRUE(burst);
    for(int i = 0; i < 300; ++i)
        world.Step(0.01f);
    EXPECT_FALSE(burst);
}
