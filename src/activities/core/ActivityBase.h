#pragma once
#include "activities/core/ActivityFace.h"
#include "data/player/DataManager.h"
#include "frame/ActivityType.h"
#include <vector>

enum class ResBundleEnum : int;

// What the home screen needs of any activity, whether the calendar (Activity) or the server (ServerActivity) runs it. The constructor of a
// subclass has no side effects: Load() reads the record and subscribes to events.
class ActivityBase : public PlayerPart, public Trackable
{
public:
    ActivityBase();
    ~ActivityBase() override;

    virtual ActivityType GetActivityType() const = 0;
    virtual bool ActivityCanShow() const = 0;                // has a button, possibly as a locked preview
    virtual bool ActivityCanOpen() const = 0;                // the player can take part
    virtual bool ActivityOutOfDate() const { return false; } // expired and awaiting settlement; hides the button
    virtual bool CanInPurchase() const { return true; }
    virtual std::vector<ResBundleEnum> NeedAssetList() const { return {}; } // the activity stays hidden until these bundles are present

    // What its button shows.
    virtual ActivityFace Face() const = 0;
    // Called when its button is tapped. Return true if the tap was handled; otherwise the screen of its ActivityLook opens.
    virtual bool SelectOpenUI() { return false; }
    // Called at each return home while the activity has a button, and for some activities also without one. Saves what the last levels
    // earned and returns it for the jump into the button.
    virtual ButtonProgress TakeButtonProgress() { return {}; }
    // Called when that jump lands. Not called without a button, or if the home screen closes first.
    virtual void OnButtonProgressLanded() {}
    // Called when the pop-up queue has run to its end.
    virtual void ResetInMainUITime() {}
    // Called when the player returns to the middle page of the home screen from another page.
    virtual void OnEnterHomePage() {}

    // Every activity of this game, in load order.
    static const std::vector<ActivityBase *> &All() { return all; }
    // Null if this game has no such activity. T is an activity's class or a role of Roles.h.
    static ActivityBase *Find(ActivityType type);
    static bool Shows(ActivityType type); // ActivityCanShow; false if this game has no such activity
    template <class T> static T *Find()
    {
        for(ActivityBase *activity : all)
            if(T *found = dynamic_cast<T *>(activity))
                return found;
        return nullptr;
    }
    template <class Role> static std::vector<Role *> FindAll()
    {
        std::vector<Role *> found;
        for(ActivityBase *activity : all)
            if(Role *role = dynamic_cast<Role *>(activity))
                found.push_back(role);
        return found;
    }
    // The activity that plays this role. Without one, the role's defaults answer.
    template <class Role> static Role &Ask()
    {
        static Role nobody;
        Role *activity = Find<Role>();
        return activity ? *activity : nobody;
    }

protected:
    bool CheckAssetReady() const;

private:
    mutable bool IsAssetReady = false;
    mutable int loadAssetErrorCount = 0; // since the game started
    static inline std::vector<ActivityBase *> all;
};
