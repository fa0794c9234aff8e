namespace Duzu;

/// <summary>The player's cosmetic items.</summary>
public sealed partial class InventoryController : AbstractController<InventoryController>
{
    private const float ArtPause = 3;

    private AssetUpgradeConfig upgrades_ = new();
    private double artShownAt_ = -ArtPause;

    /// <summary>Told when the player's items have changed, or what can be done with them: lists of items are then filled anew.</summary>
    public News OnInventoryUpdate { get; } = new();
    public void RearrangeOrders()
    {
        m_specialOrder.Clear();
        OnInventoryUpdate.Tell();
    }

    protected override void Initialize()
    {
        Follow(AssetController.Instance.m_OnAssetDownloaded, OnArtArrived);
        _ = new Renewal(this, () => fragmentOnStoreConfig.expiry > 0 && Utils.HasTimeElasped(fragmentOfferEnd_), AskForFragments);
    }

    /// <summary>
    /// Lists things anew when pictures have arrived, which may come later than the things they show: at once for the first, then every few seconds at most.
    /// </summary>
    private void OnArtArrived(AssetBundleWrapper art)
    {
        if ((art.LoadedVersion > 0 || art.HasFailed) && AssetBundleType.IsOfItem(art.Type) && !IsScheduled(nameof(ShowArt)))
            Schedule(ShowArt, (float)Math.Max(0, artShownAt_ + ArtPause - Clock.Time));
    }

    private void ShowArt()
    {
        artShownAt_ = Clock.Time;
        RearrangeOrders();
    }

    public void parseAndSetUpgradeInfo(JSONNode config) => upgrades_ = Records.Read<AssetUpgradeConfig>(config);

    /// <summary>Whether the player has asked for emojis where they can't be bought: the lobby shows them next.</summary>
    public bool CanAutoPopupEmoji { get; set; }

    public void CheckAndShowInventory()
    {
        if (!CanAutoPopupEmoji) return;
        CanAutoPopupEmoji = false;
        ActionShowInventoryPopup.Create(InventoryCardType.EMOJIPACK, InventoryAssetCategory.SPECIAL).RunAction();
    }

    /// <summary>The highest level of a thing; 0 for what can't be upgraded.</summary>
    public int GetAssetMaxLevel(string assetId, InventoryCardType type) => upgrades_.GetAssetMaxLevel(GetTypeString(type), assetId);

    /// <summary>The name of a kind, as the server spells it.</summary>
    public static string GetTypeString(InventoryCardType type) => type switch
    {
        InventoryCardType.DICE => DICESTRING,
        InventoryCardType.FRAME => FRAMESTRING,
        InventoryCardType.EMOJIPACK => EMOJIPACKSTRING,
        InventoryCardType.EMOJI => EMOJISTRING,
        InventoryCardType.BOARD => BOARDSTRING,
        InventoryCardType.PAWN => PAWNSTRING,
        InventoryCardType.TRAIL => TRAILSTRING,
        _ => "",
    };

    /// <summary>The kind of a name; NONE for anything that isn't one.</summary>
    public static InventoryCardType GetTypeFromString(string kind) =>
        kind.Length == 0 ? InventoryCardType.NONE : Array.Find(Enum.GetValues<InventoryCardType>(), type => GetTypeString(type) == kind);
}
