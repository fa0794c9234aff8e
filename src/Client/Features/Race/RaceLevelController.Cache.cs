using Vantor;

namespace Duzu;

// Who races, and what the player has seen of it.
public sealed partial class RaceLevelController
{
    private RaceCacheModel? _raceCacheModel;
    /// <summary>Whether the player hasn't been invited to the level yet.</summary>
    private bool isNewLevel_;

    private PlayerRaceEventData[] GetAllPlayersInfo(string levelId)
    {
        var players = GetFeatureInfo(levelId).PlayerFeatureInfoMap;
        // Servers may name only the computer players.
        var profiles = ProfileServiceController.Instance.Get(players.Keys.Except(playerDetailsMap.Keys).ToArray());
        return [.. players.Index()
            .Select(player => BuildPlayerInfo(player.Item.Key, player.Item.Value, player.Index, profiles.GetValueOrDefault(player.Item.Key)))];
    }

    private PlayerRaceEventData BuildPlayerInfo(string pid, PlayerSpecificData player, int seat, UserProfileData? profile)
    {
        var details = playerDetailsMap.GetValueOrDefault(pid);
        var racer = new PlayerRaceEventData
        {
            Pid = pid, CurrentPoints = player.Points, Rank = player.Rank ?? 0, seat = seat,
            Name = details is { Name.Length: > 0 } ? details.Name : profile?.name ?? "", Avatar = details?.Avatar ?? profile?.avatar ?? 0,
        };
        if (racer.Name.Length == 0) (racer.Name, racer.isUnnamed) = (racer.isComputer ? LanguageManager.Instance.GetText("LB_MR_BOT") : NameOf(seat), true);
        return racer;
    }

    /// <summary>The name of somebody who has no profile.</summary>
    private static string NameOf(int seat) =>
        LanguageManager.Instance.GetText("PLAYER_NUMBER_TOKEN", ("NUM", $"{seat + 1}"));

    private PlayerRaceEventData? GetPlayerInfoByPid(string pid) => Array.Find(Event.playersInfo, racer => racer.Pid == pid);

    private bool HasCompletedAllMilestones(PlayerRaceEventData racer) =>
        Event.target > 0 && Math.Max(racer.CurrentPoints, racer.CachedProgress) >= Event.target;
    private int CountPlayersAtOrAbovePoints(int targetPoints) =>
        Event.playersInfo.Count(racer => Math.Max(racer.CurrentPoints, racer.CachedProgress) >= targetPoints);

    private static string CacheKey => $"RaceEventCache_{VantorSharedData.Instance.Pid}";
    private RaceCacheModel GetCache() =>
        _raceCacheModel ??= Records.Read<RaceCacheModel>(JSONNode.ParseOrNone(DuzuCacheReaderWriter.Instance.ReadStringFromFile(CacheKey)));
    private void SaveCache() => DuzuCacheReaderWriter.Instance.SaveStringToFile(CacheKey, Records.Write(GetCache()));
    private void ResetCache() => _raceCacheModel = new();

    /// <summary>Forgets what was seen when the race is another one.</summary>
    private void CheckAndResetCache(string levelId, string seasonId)
    {
        // Until the server has answered only the level is known.
        if (GetCache().currentLevelId == levelId && (seasonId.Length == 0 || GetCache().seasonId == seasonId)) return;
        _raceCacheModel = new() { currentLevelId = levelId, seasonId = seasonId };
        isNewLevel_ = true;
        SaveCache();
        TW.StatsController.CountV2("debug", 1, FEATURE_NAME.MINIRACE, "cache_reset", "level_change", "autoOpen", levelId);
    }

    public bool HasSeenIntro() => GetCache().hasSeenIntro;

    /// <summary>Notes that the player has begun the race.</summary>
    internal void MarkIntroSeen()
    {
        GetCache().hasSeenIntro = true;
        SaveCache();
        entering_.TrySetResult();
    }

    internal void OnIntroShown() => isNewLevel_ = false;

    private RacePlayerProgressCacheEntry? GetPlayerProgressCache(string pid) => GetCache().playerProgress.Find(seen => seen.pid == pid);

    /// <summary>A racer's points when the player last looked; 0 if another number of points led to the finish then.</summary>
    private int GetCachedProgress(string pid, int milestone) =>
        GetPlayerProgressCache(pid) is { } known && known.milestone == milestone ? Math.Clamp(known.progress, 0, milestone) : 0;

    /// <summary>The place at which the player last saw somebody, from 1; 0 for whoever wasn't there.</summary>
    public int GetCachedLocalRank(string pid) => GetRankFromOrderedList(GetCache().rankedPlayerPids, pid);
    private static int GetRankFromOrderedList(List<string> orderedPids, string pid) => orderedPids.IndexOf(pid) + 1;

    /// <summary>Notes that the player has seen all racers where they are now.</summary>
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
        if (Array.Find(level.playersInfo, IsMe) is { } me && GetCachedLocalRank(me.Pid) is > 0 and var before && before != me.Rank)
            TW.StatsController.CountV2("events", me.Rank, "race_event", "rank_movement", level.eventId);
    }

    /// <summary>Whether somebody has come much further since the player last looked.</summary>
    public bool HasAnyPlayerProgressedPastCache() => AnyPlayerProgressMatch((latest, lastSeen) => latest - (long)PopupOpenDeltaGapPostGameEnd >= lastSeen);

    /// <summary>Whether somebody has come in since the player last looked.</summary>
    public bool HasAnyPlayerCrossedFinish() => AnyPlayerProgressMatch((latest, lastSeen) => lastSeen < Event.target && latest >= Event.target);

    /// <summary>Whether a condition holds for anybody who has left the start.</summary>
    private bool AnyPlayerProgressMatch(Func<int, int, bool> isSo) =>
        Array.Exists(Event.playersInfo, racer => racer.CurrentPoints > 0 && isSo(racer.CurrentPoints, racer.CachedProgress));
}
