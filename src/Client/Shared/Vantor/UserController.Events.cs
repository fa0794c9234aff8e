using Vantor;

namespace Duzu;

public sealed partial class UserController
{
    /// <summary>What events bring depends on which of them run: they are asked anew when that has changed since they were last asked.</summary>
    public void RefreshRewardsConfig()
    {
        if (user_ is not { } model) return;
        if (!VantorController.Instance.IsEventStateChangedInSession())
        {
            TWLogger.Log("UserController: RefreshRewardsConfig not refreshing event state not changed");
            return;
        }
        var form = getRequestParams();
        form["bundleConfigVersion"] = DuzuCacheReaderWriter.Instance.GetStringFromCache("tw:t:BundleConfigVersion", "");
        NetworkController.Instance.PostRequestAsync<RefreshRewardsResponse>(Api("/user/refreshRewardsConfig"), form, answer =>
        {
            if (answer is { Success: true, Payload: { } rewards })
            {
                if (!IsCurrent || !IsStill(model.Pid, "refresh")) return;
                LoginSteps.Refreshed.Run(rewards);
                VantorController.Instance.SaveEventState();
            }
            else TWLogger.Log("UserController: RefreshRewardsConfig failed");
        });
    }
}
