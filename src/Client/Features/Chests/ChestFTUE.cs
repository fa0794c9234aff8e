namespace Duzu;

/// <summary>The first time that a player has all the pieces of a thing, the lobby shows where they are put together.</summary>
public sealed class ChestFTUE : AbstractController<ChestFTUE>
{
    private const float Beat = .5f;

    /// <summary>Null as long as there is nothing to show.</summary>
    public InventoryCardInfo? FirstComplete { get; private set; }

    /// <summary>The inventory has changed.</summary>
    internal void LookForWhole()
    {
        if (DuzuCache.FragmentFtueShown) return;
        FirstComplete = (from kind in InventoryController.Instance.FragmentProgress
                         from id in kind.Value.Keys
                         select InventoryController.Instance.FindCard($"{kind.Key}_{id}")).FirstOrDefault(card => card?.State == InventoryCardState.FRAGMENTS_COMPLETE);
        Cancel(nameof(TryStart));
        if (FirstComplete != null) Schedule(TryStart, Beat, Beat);
    }

    /// <summary>It waits for a lobby in which nothing else is shown.</summary>
    private void TryStart()
    {
        if (!SceneController.Instance.IsLobbyLoaded() || !PopupController.Instance.NoPopupToBeShown()) return;
        Cancel(nameof(TryStart));
        ActionShowPopup.Create(POPUPS.CHEST_FRAGMENT_FTUE).RunAction();
    }
}

/// <summary>Lights up the way to the player's things.</summary>
public sealed class FragmentTutorialPopup : PopupBase, IPopupEnable
{
    [Bound] private CutOut Dark = null!;
    [Bound] private Frame Place = null!, Hand = null!;
    [Bound] private GenericRewardIconCard Thing = null!;
    [Bound] private Label AssetName = null!;

    public void OnPopupEnable()
    {
        if (ChestFTUE.Instance.FirstComplete is not { } card || ActionController.Instance.GetLobbyComponentHolder()?.Object.Descendants(false).FirstOrDefault(item => item.Name == "inventory") is not { } way)
        {
            Hide();
            return;
        }
        DuzuCache.FragmentFtueShown = true;
        TW.StatsController.CountV2("popup", 1, "chest_fragment_ftue", "show", card.Kind, card.AssetId);
        Thing.SetReward(new(Enum.Parse<TokkaraPassReward.RewardType>(card.Kind), card.AssetId, 1));
        AssetName.UpdateTokenAndRefresh(card.Item.Title);
        var parent = Place.Parent!;
        var (low, high) = (parent.ToLocal(new(way.Frame.WorldBounds.X, way.Frame.WorldBounds.Y)), parent.ToLocal(new(way.Frame.WorldBounds.Right, way.Frame.WorldBounds.Top)));
        (Place.Size, Place.LocalPosition) = (high - low, (low + high) / 2);
        Hand.LocalPosition = Place.LocalPosition + new System.Numerics.Vector2(70, -50);
        Dark.Clear();
        Dark.Add(Place, radius: 48);
    }

    private void OnInventory()
    {
        var card = ChestFTUE.Instance.FirstComplete!;
        Hide();
        ActionShowInventoryPopup.Create(card.Type).RunAction();
        ActionShowAssetPreviewPopup.Create(card.Type, card.AssetId).RunAction();
    }

    private void OnSkip()
    {
        TW.StatsController.CountV2("button", 1, "chest_ftue_skip", "skip_fragment_ftue", "lobby_footer");
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

public static partial class DuzuCache
{
    /// <summary>The player has been shown where pieces are put together.</summary>
    public static bool FragmentFtueShown { get => fragmentFtueShown_.Value; set => fragmentFtueShown_.Value = value; }
    private static readonly CacheValue<bool> fragmentFtueShown_ = Flag(PerPlayer("chest_fragment_ftue_"));
}

public sealed class FragmentTutorialFeature : Feature
{
    public override void OnSettled(UserGetResponse answer)
    {
        InventoryController.Instance.OnOrdersChanged -= ChestFTUE.Instance.LookForWhole;
        InventoryController.Instance.OnOrdersChanged += ChestFTUE.Instance.LookForWhole;
        ChestFTUE.Instance.LookForWhole();
    }
}
