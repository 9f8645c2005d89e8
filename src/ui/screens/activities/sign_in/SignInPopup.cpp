#include "activities/sign_in/ActivitySignIn.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivitySignIn &signIn) { return signIn.ActivityCanShow() && signIn.CanPopWindow(); }
static Task<> Show(PopupQueue &queue, ActivitySignIn &) { return queue.ShowWindow(UISortingOrder::SignInUI_UIView); }

static const RegisterPopup step(PopupOrder::SignIn, IsDue, Show);
