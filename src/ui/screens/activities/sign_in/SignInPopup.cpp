/*
 * Queues the sign-in window as a pop-up, due only while ActivityCanShow and CanPopWindow both
 * hold.
 */
#include "activities/sign_in/ActivitySignIn.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivitySignIn &signIn) { return signIn.ActivityCanShow() && signIn.CanPopWindow(); }

static const RegisterPopup step(PopupOrder::SignIn, IsDue, UISortingOrder::SignInUI_UIView);
