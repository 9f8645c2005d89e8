/*
 * Starts the script on a root with an active and an inactive child: a known look reaches the
 * active one, an unknown name returns false and changes nothing.
 */
#include "engine/scene/NodeScripts.h"
#include <gtest/gtest.h>

TEST(ReLoadShader, ChangesActiveNodesAndIgnoresUnknownNames)
{
    using Look = scene::Material::Look;
    scene::Node root;
    scene::Node &active = root.Add("active"), &inactive = root.Add("inactive");
    inactive.SetActive(false);
    EXPECT_TRUE(scene::ReLoadShader{"Ice"}.Start(root));
    EXPECT_FALSE(scene::ReLoadShader{"Velvet"}.Start(root));
    EXPECT_EQ(active.material.look, Look::Ice);
    EXPECT_EQ(inactive.material.look, Look::Surface);
}
