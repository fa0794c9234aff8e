using Vantor;

namespace Duzu;

public enum PuzzleState { Locked = 0, InProgress = 1, Completed = 2 }

/// <summary>One picture among those of the event, as views show it.</summary>
/// <param name="AssetId">The picture's name in the bundle.</param>
public sealed record PuzzleModel(string PageId, string AssetId, PuzzleState State);

/// <summary>A piece that lies over a picture.</summary>
public sealed class PuzzleCollectionItem(string id, CollectionItemConfig config)
{
    public string Id => id;
    /// <summary>The tokens that it takes to lift the piece.</summary>
    public int CostAmount => config.FeatureMeta.Cost?.Amount ?? 0;
}

/// <summary>A picture under its pieces, which are counted row by row from the upper left.</summary>
public sealed class PuzzlePage : ChildCollectionFeature<PuzzleCollectionItem>
{
    public string AssetId { get; }
    public int Rows { get; }
    public int Columns { get; }
    public JSONNode Reward { get; }

    public PuzzlePage(string pageId, EventConfig config) : base(pageId)
    {
        (AssetId, Rows, Columns, Reward) =
            (config.ClientMeta?.assetId ?? "", config.ClientMeta?.Row ?? 0, config.ClientMeta?.Col ?? 0, config.GetFinalRewardJSON());
        InitializeCollectionItems(config);
    }

    protected override PuzzleCollectionItem CreateCollectionItem(string id, CollectionItemConfig config) => new(id, config);

    public int TotalPieceCount => CollectionItemsById.Count;
    public int RevealedPieceCount(PlayerSpecificData.Page? playerPage) => SortedCollectionItemIds.Count(id => IsRevealed(playerPage, id));
    public bool IsCompleted(PlayerSpecificData.Page? playerPage) => TotalPieceCount > 0 && RevealedPieceCount(playerPage) >= TotalPieceCount;

    public PuzzleCollectionItem? GetLastPiece() => SortedCollectionItemIds.Count > 0 ? CollectionItemsById[SortedCollectionItemIds[^1]] : null;
    public bool HasRevealablePiece(PlayerSpecificData.Page? playerPage, int tokenCount) =>
        CollectionItemsById.Values.Any(piece => !IsRevealed(playerPage, piece.Id) && piece.CostAmount <= tokenCount);

    public Dictionary<string, PuzzleView.PieceState> CreatePieceStates(PlayerSpecificData.Page? playerPage) =>
        SortedCollectionItemIds.Index()
            .ToDictionary(piece => piece.Item,
                piece => new PuzzleView.PieceState(piece.Index, IsRevealed(playerPage, piece.Item), CollectionItemsById[piece.Item].CostAmount));

    private static bool IsRevealed(PlayerSpecificData.Page? playerPage, string id) => playerPage?.CardCount(id) > 0;
}

/// <summary>The order in which an event's parts come.</summary>
public sealed class PuzzleUnlockStrategy
{
    private readonly Dictionary<string, List<List<string>>> typeToTaskMapping_ = [];

    public static PuzzleUnlockStrategy Deserialize(JSONNode data)
    {
        var strategy = new PuzzleUnlockStrategy();
        foreach (var (key, groups) in data["typeToTaskMapping"]["event"].Entries)
            if (groups.IsArray) strategy.typeToTaskMapping_[key] = [.. groups.Where(group => group.IsArray).Select(group => group.Texts().ToList())];
        return strategy;
    }

    /// <summary>The ids of a collection in their order, each once.</summary>
    public IEnumerable<string> GetOrderedIds(string collectionKey) =>
        typeToTaskMapping_.GetValueOrDefault(collectionKey, []).SelectMany(group => group).Distinct();
}
