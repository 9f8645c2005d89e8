/*
 * Gathers the tunable values of EffectConfig into one group for the debug console. Each entry
 * pairs a label with the address of a variable from the header, so the console and the game work
 * on the same object. The entries mix float, int and bool values.
 */
#include "frame/EffectConfig.h"

// A value added to the header stays out of the group until it gets an entry here as well.
const CheatableGroup &EffectConfig::Cheatable()
{
    // Built on the first call and shared by later ones, so the returned reference stays valid
    // while the game runs. The part of a label before the comma names the effect that the value
    // belongs to, such as "重排" for the shuffle.
    static const CheatableGroup group{"效果参数",
                                      {
                                          {"红色闪光时间", &RedTime},
                                          {"移动缩放", &MoveScale},
                                          {"提示动画,偏移X", &RemoveOffsetX},
                                          {"提示动画,偏移Y", &RemoveOffsetY},
                                          {"提示动画,角度1", &Angle1},
                                          {"提示动画,角度2", &Angle2},
                                          {"提示动画,角度3", &Angle3},
                                          {"打开放入底部", &OpenBottom},
                                          {"破碎动画,Spine破碎6播放速度", &SpineClip6Timescale},
                                          {"破碎动画,Spine破碎6缩放", &SpineClip6Scale},
                                          {"破碎动画,Spine破碎6宽度", &SpineClip6Width},
                                          {"回弹系数", &Damping},
                                          {"掉落时间", &DropDuration},
                                          {"开场动画,每行的延迟时间", &RowInterval},
                                          {"开场动画,每列的延迟时间", &ColumnInterval},
                                          {"开场动画,每个架子下落的时间", &DropInterval},
                                          {"开场动画,延迟显示箱子", &ShowBoxDelay},
                                          {"开场动画,延迟显示UI时间", &ShowGameStageDelay},
                                          {"重排,最大圈数", &RemapMaxCircleCount},
                                          {"重排,单位面积内物品个数", &RemapPerAreaCount},
                                          {"重排,半径间隔", &RemapRadiusInterval},
                                          {"重排,缩放比例", &RemapGoodsScale},
                                          {"重排,圆圈位置X偏移", &RemapGoodsOffsetX},
                                          {"重排,圆圈位置Y偏移", &RemapGoodsOffsetY},
                                          {"连续失败次数", &LongestFailCount},
                                          {"成功率覆盖开关(0关1开)", &VictoryRateSwitch},
                                          {"成功率", &VictoryRate},
                                      }};
    return group;
}
