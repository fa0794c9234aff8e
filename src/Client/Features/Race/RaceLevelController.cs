using Vantor;

namespace Duzu;

/// <summary>The levels of a race event: each has a finish, prizes and racers of its own. It keeps what the player has seen of the present one.</summary>
public sealed class RaceLevelController : BaseEventController
{
    private RaceFieldInfo field_ = new();
    private RaceCacheModel? _raceCacheModel;

    public override string FeatureUri => FEATURE_URI.MINIRACE;
    public override string GetFeatureName() => "minirace-level";
    protected override bool IsTeamFeature => true;

    /// <summary>When a computer player comes further, in seconds since 1970; 0 for never.</summary>
    public long MovesAt => field_.movesAt;

    protected override void HandlePlayerDetailInfo(JSONNode players) => field_ = Records.Read<RaceFieldInfo>(players);

    // The event shows them.
    protected override void RefreshView() { }

    /// <summary>Makes it the present level, or one that is over.</summary>
    public RaceEventViewData UpdateActiveLevel(string levelId)
    {
        var level = new RaceEventViewData(levelId, GetFeatureConfigForId(levelId), GetFeatureInfo(levelId), GetAllPlayersInfo(levelId));
        if (levelId.Length > 0) CheckAndResetCache(levelId, level.seasonId);
        foreach (var racer in level.playersInfo) racer.CachedProgress = GetCachedProgress(racer.Pid, level.target);
        level.UpdateRanks(GetCachedLocalRank);
        return level;
    }

    /// <summary>Nothing has been seen of another race.</summary>
    private void CheckAndResetCache(string levelId, string seasonId)
    {
        if ((GetCache().currentLevelId, GetCache().seasonId) == (levelId, seasonId)) return;
        _raceCacheModel = new() { currentLevelId = levelId, seasonId = seasonId };
        SaveCache();
        TW.StatsController.CountV2("debug", 1, FEATURE_NAME.MINIRACE, "cache_reset", "level_change", "autoOpen", levelId);
    }

    public bool isMySeasonLive(string levelId) => GetFeatureInfo(levelId).Expiry > VantorController.SecondsNow;

    private PlayerRaceEventData[] GetAllPlayersInfo(string levelId)
    {
        var players = GetFeatureInfo(levelId).PlayerFeatureInfoMap;
        // Servers may name only the computer.
        var profiles = ProfileServiceController.Instance.Get(players.Keys.Except(field_.bots.Keys).ToArray());
        return [.. players.Index().Select(player => BuildPlayerInfo(player.Item.Key, player.Item.Value, player.Index, profiles.GetValueOrDefault(player.Item.Key)))];
    }

    private PlayerRaceEventData BuildPlayerInfo(string pid, PlayerSpecificData player, int seat, UserProfileData? profile)
    {
        var details = field_.bots.GetValueOrDefault(pid);
        return new() { Pid = pid, CurrentPoints = player.Points, Rank = player.Rank ?? 0, seat = seat, Name = details?.Name ?? profile?.name ?? pid, Avatar = details?.Avatar ?? profile?.avatar ?? 0 };
    }

    // What the player has seen

    private static string CacheKey => $"RaceEventCache_{VantorSharedData.Instance.Pid}";
    private RaceCacheModel GetCache() => _raceCacheModel ??= Records.Read<RaceCacheModel>(JSONNode.ParseOrNone(DuzuCacheReaderWriter.Instance.ReadStringFromFile(CacheKey)));
    private void SaveCache() => DuzuCacheReaderWriter.Instance.SaveStringToFile(CacheKey, Records.Write(GetCache()));

    public bool HasSeenIntro() => GetCache().hasSeenIntro;

    public void MarkIntroSeen()
    {
        GetCache().hasSeenIntro = true;
        SaveCache();
    }

    private RacePlayerProgressCacheEntry? GetPlayerProgressCache(string pid) => GetCache().playerProgress.Find(seen => seen.pid == pid);

    /// <summary>Points of somebody's which the player knows of; those of a way to another finish don't count.</summary>
    private int GetCachedProgress(string pid, int milestone) => GetPlayerProgressCache(pid) is { } known && known.milestone == milestone ? Math.Clamp(known.progress, 0, milestone) : 0;

    /// <summary>From 1; 0 for who wasn't there.</summary>
    public int GetCachedLocalRank(string pid) => GetCache().rankedPlayerPids.IndexOf(pid) + 1;

    /// <summary>The player has seen all of them where they are now.</summary>
    public void OnRankOrderChanged(RaceEventViewData level)
    {
        if (level.seasonId != GetCache().seasonId) return;
        LogLocalRankMovement(level);
        foreach (var racer in level.playersInfo)
        {
            racer.CachedProgress = racer.CurrentPoints;
            UpdatePlayerProgressCache(racer.Pid, level.target, racer.CurrentPoints);
        }
        UpdateRankedCache(level.playersInfo.Select(racer => racer.Pid));
    }

    private void UpdatePlayerProgressCache(string pid, int milestone, int progress)
    {
        if (GetPlayerProgressCache(pid) is not { } entry) GetCache().playerProgress.Add(entry = new() { pid = pid });
        (entry.milestone, entry.progress) = (milestone, progress);
    }

    private void UpdateRankedCache(IEnumerable<string> rankedPids)
    {
        GetCache().rankedPlayerPids = [.. rankedPids];
        SaveCache();
    }

    private void LogLocalRankMovement(RaceEventViewData level)
    {
        if (Array.Find(level.playersInfo, RaceEventController.IsMe) is { } me && GetCachedLocalRank(me.Pid) is > 0 and var before && before != me.Rank) TW.StatsController.CountV2("events", me.Rank, "race_event", "rank_movement", level.eventId);
    }

    /// <summary>Somebody has come so much further since the player last looked.</summary>
    public bool HasAnyPlayerProgressedPastCache(RaceEventViewData level) => AnyPlayerProgressMatch(level, (latest, lastSeen) => latest - (long)level.rules.OpenPopupAfterDeltaProgress >= lastSeen);

    /// <summary>Somebody has come in since.</summary>
    public bool HasAnyPlayerCrossedFinish(RaceEventViewData level) => AnyPlayerProgressMatch(level, (latest, lastSeen) => lastSeen < level.target && latest >= level.target);

    /// <summary>Of those who have left the start.</summary>
    private bool AnyPlayerProgressMatch(RaceEventViewData level, Func<int, int, bool> isSo) => Array.Exists(level.playersInfo, racer => racer.CurrentPoints > 0 && isSo(racer.CurrentPoints, racer.CachedProgress));
}
