/*
 * Gives a room its surroundings on the device: the time, timers, the log, statistics and the
 * record of bot games, each passed on to the client's own services. A timer is a named schedule on
 * this component, and After hands back an object that cancels it by that name.
 */
namespace Duzu;

/// <summary>Rooms on the device run on the main thread, by the game's own clock.</summary>
public sealed class DeviceRoomHost : Component, IRoomHost, IRoomStatistics, IComputerGameRecord
{
    private int timers_;

    public static DeviceRoomHost Create()
    {
        var host = new SceneObject(nameof(DeviceRoomHost)).AddComponent<DeviceRoomHost>();
        // Keeps the host, and with it the timers scheduled on it, through a change of scene.
        host.Object.SurviveSceneChanges();
        return host;
    }

    public long MillisecondsNow => Utils.MillisecondsNow();
    public Action<string>? Log => TWLogger.Log;
    public IRoomStatistics? Statistics => this;
    public IComputerGameRecord? ComputerGames => this;
    public int GetVariantForExperiment(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);

    public int BotGamesPlayed => DuzuCache.BotGamesPlayed;
    public int BotGamesWinStreak { get => DuzuCache.BotGamesWinStreak; set => DuzuCache.BotGamesWinStreak = value; }

    public IDisposable After(long milliseconds, Action action)
    {
        // The running number gives each timer its own name, "room timer 0", then "room timer 1",
        // so that disposing one leaves the others alone.
        var name = $"room timer {timers_++}";
        // Schedule takes seconds: 1500 becomes 1.5, and the float divisor keeps the fraction.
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
