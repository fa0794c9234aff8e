/*
 * Checks achievement progress through two routes: the device's cached record of stars already
 * notified, and the task data that the controller holds. The second test works on the shared
 * controller instance, so its steps build on each other: start-up, a table notification, a
 * receipt, a fresh fetch, then league changes.
 */
namespace Duzu.Tests;

public sealed class AchievementDocumentTests() : DocumentedLobby("Achievements")
{
    private static AchievementController Achievements => AchievementController.Instance;
    /// <summary>
    /// Throws if the achievement data has not arrived or lacks the id, so await the controller
    /// first.
    /// </summary>
    private static AchievementTask Task(string id) => Achievements.AchievementData!.TaskData[id];

    [Fact]
    public void Stars_that_this_device_has_told_of_are_known()
    {
        const string Key = "tw:t:AchievementNotifShown";
        // The lobby may have told of some.
        DuzuCacheReaderWriter.Instance.SaveStringToCache(Key + DuzuCache.Pid, "");
        DuzuCacheReaderWriter.Instance.SaveStringToCache(Key, """{"_keys":["201"],"_values":[1]}""");
        // The entry was saved under the bare key, without the Pid suffix, yet the lookup finds it.
        Assert.Equal(1, DuzuCache.GetAchievementNotifSeen()["201"]);
        DuzuCache.UpdateAchievementNotifSeen("202", 2);
        // The update writes under the Pid key and carries 201 over beside the new 202.
        Assert.Equal("""{"_keys":["201","202"],"_values":[1,2]}""", DuzuCacheReaderWriter.Instance.GetStringFromCache(Key + DuzuCache.Pid));
        // As an earlier version has left it.
        DuzuCacheReaderWriter.Instance.SaveStringToCache(Key + DuzuCache.Pid, """{"203":3}""");
        Assert.Equal(3, DuzuCache.GetAchievementNotifSeen()["203"]);
    }

    [Fact]
    public void Stars_are_as_servers_tell_them()
    {
        Await(Achievements.IsAchievementRunning);
        // The sequence is compared in order, so 203 must come first.
        Assert.Equal(["203", "201", "202"], Achievements.AchievementData!.TaskData.Keys);
        Assert.Equal((2, 1, true), (Task("201").GetStarsByProgress(), Task("201").GetTotalStars(), Task("201").IsClaimable()));
        Assert.Equal((false, 2), (Task("202").IsClaimable(), Task("202").GetTargetValue(1)));

        // Half way to the first star, at a table.
        Achievements.ProcessAchievementNotification(Records.Read<AchievementNotificationPacket>(Documents.Read("Achievements/game.json")["from server"][0]["MP"]));
        Assert.Equal(2, Task("203").GetProgress());
        Achievements.UpdateAchievementData(AchievementAPIResponse.Read(Documents.Read("Achievements/receipt.json")));
        Assert.Equal(19, Task("201").GetProgress());
        Achievements.FetchAchievementData();
        // The fetch's result is awaited: progress moves from the notified 2 to 4.
        Await(() => Task("203").GetProgress() == 4);
        // Each of the highest leagues counts once, however often the service tells it.
        foreach (var league in new[] { LeagueTier.Master, LeagueTier.Epic, LeagueTier.Epic }) Achievements.OnLeagueChange((int)league);
        // Three calls name two distinct leagues, giving 2, which equals GetTargetValue(1) above.
        Assert.Equal(2, Task("202").GetProgress());
        Assert.Empty(Differences);
    }
}
