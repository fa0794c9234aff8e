namespace Duzu;

/// <summary>Runs rooms on the device, on the main thread and by the game's own clock.</summary>
public sealed class DeviceRoomHost : Component, IRoomHost, IRoomStatistics, IComputerGameRecord
{
    private readonly long start_ = Utils.MillisecondsNow() - Elapsed;
    private int timers_;

    private static long Elapsed => (long)(Clock.Time * 1000);

    public static DeviceRoomHost Create()
    {
        var host = new SceneObject(nameof(DeviceRoomHost)).AddComponent<DeviceRoomHost>();
        host.Object.SurviveSceneChanges();
        return host;
    }

    /// <summary>
    /// The rooms' time: it goes on evenly when the device's clock is corrected in the middle of a game, and stands still while the machine sleeps.
    /// </summary>
    public long MillisecondsNow => start_ + Elapsed;
    public Action<string>? Log => TWLogger.Log;
    public IRoomStatistics? Statistics => this;
    public IComputerGameRecord? ComputerGames => this;
    public bool CountsTeams => ExperimentController.Variant(ExperimentNames.DUZU_STATS_FREEZE) == 2;
    public string DeviceId => DuzuCache.Duid;

    public int BotGamesPlayed => DuzuCache.BotGamesPlayed;
    public int BotGamesWinStreak { get => DuzuCache.BotGamesWinStreak; set => DuzuCache.BotGamesWinStreak = value; }

    public IDisposable After(long milliseconds, Action action)
    {
        var name = $"room timer {timers_++}";
        Schedule(name, action, milliseconds / 1000f);
        return new Cancellation(this, name);
    }

    public void CountV2(string counter, int count, string kingdom, string phylum, string classs, string family, string genus) =>
        TW.StatsController.CountV2(counter, count, kingdom, phylum, classs, family, genus);

    private sealed class Cancellation(DeviceRoomHost host, string name) : IDisposable
    {
        public void Dispose() => host.Cancel(name);
    }
}
