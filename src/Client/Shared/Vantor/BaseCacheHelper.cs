using Duzu;

namespace Vantor;

/// <summary>How far a player has come in a tutorial.</summary>
public enum FtueStatus { NotStarted = 0, InProgress = 1, Completed = 2 }

/// <summary>What a player has seen of an event on this device; each season begins anew.</summary>
/// <param name="_featureCacheKeyPrefix">The feature's name.</param>
/// <param name="_getEventId">The live event, with its season.</param>
public class BaseCacheHelper(string _featureCacheKeyPrefix, Func<string> _getEventId)
{
    private const string FtueStatusKey = "FtueStatus", IntroSeenCountKey = "IntroSeenCount";

    protected static DuzuCacheReaderWriter CacheHelper => DuzuCacheReaderWriter.Instance;

    protected string GetCacheKey(string key) => $"{_featureCacheKeyPrefix}_{key}_{VantorSharedData.Instance.Pid}_{_getEventId()}";

    public FtueStatus GetFtueStatus() =>
        CacheHelper.GetIntFromCache(GetCacheKey(FtueStatusKey)) is var status && Enum.IsDefined((FtueStatus)status)
            ? (FtueStatus)status
            : FtueStatus.NotStarted;
    public void SaveFtueStatus(FtueStatus status) => CacheHelper.SaveIntToCache(GetCacheKey(FtueStatusKey), (int)status);

    public bool IsIntroSeen(int requiredSeenCount = 1) => CacheHelper.GetIntFromCache(GetCacheKey(IntroSeenCountKey)) >= requiredSeenCount;

    /// <summary>Counts that the player has seen the introduction, up to the number that is needed.</summary>
    public void MarkIntroSeen(int requiredSeenCount = 1)
    {
        if (!IsIntroSeen(requiredSeenCount))
            CacheHelper.SaveIntToCache(GetCacheKey(IntroSeenCountKey), CacheHelper.GetIntFromCache(GetCacheKey(IntroSeenCountKey)) + 1);
    }
}
