/*
 * Refetches the rewards configuration when watched event state differs from what was last saved,
 * applies the answer, then saves that state as the new baseline for the next comparison.
 */
using Vantor;

namespace Duzu;

public sealed partial class UserController
{
    /// <summary>Asks the server again what events bring, if other events run than the last time: some rewards depend on these.</summary>
    public Task RefreshRewardsConfig()
    {
        if (user_ == null) return Task.CompletedTask;
        if (VantorController.Instance.IsEventStateChangedInSession()) return AskForRewardsConfig();
        TWLogger.Log("UserController: RefreshRewardsConfig not refreshing event state not changed");
        return Task.CompletedTask;
    }

    internal async Task AskForRewardsConfig()
    {
        // The cached bundle version goes along with the request, as an empty string when the cache
        // has none.
        var answer = await Server.Learn<RefreshRewardsResponse>("/user/refreshRewardsConfig",
            new { bundleConfigVersion = DuzuCacheReaderWriter.Instance.GetStringFromCache("tw:t:BundleConfigVersion", "") });
        if (answer is not { Success: true, Payload: { } rewards }) TWLogger.Log("UserController: RefreshRewardsConfig failed");
        else if (IsCurrent)
        {
            LoginSteps.Refreshed.Run(rewards);
            // Saved only after the rewards were applied: a failed answer leaves the old state in
            // place, so the next refresh still sees the change and asks again.
            VantorController.Instance.SaveEventState();
        }
    }
}
