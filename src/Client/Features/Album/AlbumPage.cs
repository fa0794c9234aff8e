using Vantor;

namespace Duzu;

/// <summary>A sticker of the album.</summary>
public sealed class AlbumCollectionItem(string id, CollectionItemConfig config)
{
    public string Id => id;
    /// <summary>One to five stars.</summary>
    public int Rarity => config.FeatureMeta.Rarity ?? 1;
}

/// <summary>A page of the album with its stickers; "kitchen-1" is the first of the page "kitchen".</summary>
public sealed class AlbumPage : ChildCollectionFeature<AlbumCollectionItem>
{
    public JSONNode Reward { get; }

    public AlbumPage(string pageId, EventConfig config) : base(pageId)
    {
        Reward = config.GetFinalRewardJSON();
        InitializeCollectionItems(config);
    }

    protected override AlbumCollectionItem CreateCollectionItem(string id, CollectionItemConfig config) => new(id, config);

    public int TotalCardCount() => CollectionItemsById.Count;
    public int GetCardRarity(string cardId) => CollectionItemsById.GetValueOrDefault(cardId)?.Rarity ?? 1;

    /// <param name="playerPage">What the player has of the page.</param>
    /// <param name="claimedRewardIdx">As in <see cref="TrackProgressData"/>.</param>
    public AlbumPlayerPageData CreateAlbumPlayerPageData(PlayerSpecificData.Page? playerPage, int claimedRewardIdx)
    {
        var cards = SortedCollectionItemIds.ToDictionary(id => id, id => playerPage?.CardCount(id) ?? 0);
        return new(new(cards.Count(card => card.Value > 0), TotalCardCount(), claimedRewardIdx), cards);
    }
}

/// <summary>How full a page or the album is, and whether its reward waits.</summary>
/// <param name="claimedRewardIdx">-1 while the reward waits; -2 before the page is full, and once the player has the reward.</param>
public sealed record TrackProgressData(int currentPoints, int totalPoints, int claimedRewardIdx)
{
    public bool isCompleted() => totalPoints > 0 && currentPoints >= totalPoints;
    public bool hasUnclaimedReward => isCompleted() && claimedRewardIdx == -1;
    public bool isRewardClaimed => isCompleted() && claimedRewardIdx == -2;
}

/// <param name="cardInfo">How many the player has of each sticker.</param>
public sealed record AlbumPlayerPageData(TrackProgressData progress, IReadOnlyDictionary<string, int> cardInfo);

/// <summary>What the player has of the album.</summary>
/// <param name="pageProgress">In the order of the pages.</param>
public sealed record AlbumPlayerInfo(TrackProgressData progress, IReadOnlyDictionary<string, AlbumPlayerPageData> pageProgress)
{
    public int getCompletedSetCount() => pageProgress.Values.Count(page => page.progress.hasUnclaimedReward || page.progress.isRewardClaimed);
    public IEnumerable<string> getCompletedSetIds() => pageProgress.Where(page => page.Value.progress.isCompleted()).Select(page => page.Key);
    public int getNotCompletedSetCount() => pageProgress.Count - getCompletedSetCount();
    public int getCollectedStickerCount() => progress.currentPoints;
    public IEnumerable<string> OwnedCards => pageProgress.Values.SelectMany(page => page.cardInfo).Where(card => card.Value > 0).Select(card => card.Key);
}
