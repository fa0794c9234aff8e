using System.Numerics;

namespace Duzu;

/// <summary>Darkens all but one button, and says what it's for.</summary>
public sealed class ChestFTUEPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Gap = 60, Side = 40, Widest = 860, OverTitle = 1200;

    [Bound] private CutOut FtueOverlay = null!;
    [Bound] private Frame Place = null!, Hand = null!, Speech = null!;
    [Bound] private Label Explanation = null!;
    private (ChestFtueState State, Button Button) lit_;
    /// <summary>The chest's popup, whose button is lit.</summary>
    private ChestPopup? chest_;

    public void OnPopupEnable()
    {
        if (ChestFTUE.Instance.Lit is not { } lit || !ChestFTUE.IsToDo(lit))
        {
            Hide();
            return;
        }
        lit_ = lit;
        TW.StatsController.CountV2("popup", 1, "chest_ftue", "show", $"{lit.State}");
        Explanation.UpdateTokenAndRefresh(lit.State switch
        {
            ChestFtueState.LOBBY_UNLOCK_FIRST_CHEST => "CHEST_LESSON_TAP",
            ChestFtueState.CHEST_POPUP_LETS_START => "CHEST_LESSON_UNLOCK",
            ChestFtueState.CHEST_POPUP_CASH_GRAB => "CHEST_LESSON_CASH",
            _ => "CHEST_LESSON_OPEN",
        });
        FtueOverlay.Clear();
        FtueOverlay.Add(Place, radius: 48);
        chest_ = lit.Button.Object.GetComponentInParent<ChestPopup>();
        foreach (var told in chest_?.Told ?? []) FtueOverlay.Add(told);
        if (chest_ != null) FtueOverlay.Add(chest_.Stand, radius: 48);
        // What is lit may still be on its way to its place.
        Schedule(Follow, 0, .1f);
    }

    private void Follow()
    {
        if (!ChestFTUE.IsToDo(lit_))
        {
            Hide();
            return;
        }
        var (parent, bounds) = (Place.Parent!, lit_.Button.Frame.WorldBounds);
        var (low, high, room) = (parent.ToLocal(new(bounds.X, bounds.Y)), parent.ToLocal(new(bounds.Right, bounds.Top)), parent.Box);
        (Place.Size, Place.LocalPosition) = (high - low, (low + high) / 2);
        // The hand stands below a chest, or beside a button's text.
        var hand = Place.LocalPosition
            + (Place.Height > Place.Width ? new Vector2(40, -Place.Height / 2 - 40) : new Vector2(Math.Max(70, Place.Width / 2 - 15), -70));
        // In a broad window the chests stand at its edge.
        Hand.LocalPosition = hand with { Y = Math.Max(hand.Y, room.Y + Hand.Height / 2) };
        if (chest_ != null)
        {
            // Over the title: the chest, what is in it, and when it opens stay in sight.
            var place = parent.ToLocal(new(chest_.PopupComponent.Content!.Frame.WorldBounds.Center.X, chest_.Stand.WorldBounds.Top));
            (Speech.Width, Speech.Pivot) = (OverTitle, new(.5f, 0));
            Speech.LocalPosition = place with { Y = Math.Min(place.Y + Gap / 4, room.Top - Speech.Height) };
            return;
        }
        Speech.Width = Widest;
        // On the side that has more room.
        var isAbove = room.Top - high.Y > low.Y - room.Y;
        var most = Math.Max(0, (room.Width - Speech.Width) / 2 - Side);
        Speech.Pivot = new(.5f, isAbove ? 0 : 1);
        Speech.LocalPosition = new(Math.Clamp(Place.LocalPosition.X, room.Center.X - most, room.Center.X + most), isAbove ? high.Y + Gap : low.Y - Gap - 60);
    }

    public void OnPopupDisable() => CancelAll();

    /// <summary>Counts the step as done, and presses the lit button. A step that something else has closed is shown again.</summary>
    private void OnLit()
    {
        var button = lit_.Button;
        ChestFTUE.Instance.MoveFTUEState(lit_.State);
        Hide();
        if (button.Object.Exists()) button.Click();
    }

    private void OnClickSkipFTUETutorial()
    {
        TW.StatsController.CountV2("button", 1, "chest_ftue_skip", "skip_chest_ftue", "lobby_default");
        SoundManager.Instance.PlayClickSound();
        ChestFTUE.Instance.EndFTUE();
        Hide();
    }

    /// <summary>Skips the lesson for good: while it goes on, the lobby shows nothing else.</summary>
    public override bool OnBack()
    {
        OnClickSkipFTUETutorial();
        return true;
    }
}

/// <summary>Lights up the button to the player's items, once all pieces of one are there.</summary>
public sealed class FragmentTutorialPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private CutOut FtueOverlay = null!;
    [Bound] private Frame Place = null!, FtueInventoryAlert = null!;
    [Bound] private GenericRewardIconCard Thing = null!;
    [Bound] private Label AssetName = null!;

    public void OnPopupEnable()
    {
        if (ChestFTUE.Instance.FirstComplete is not { } card || Way == null)
        {
            Hide();
            return;
        }
        TW.StatsController.CountV2("popup", 1, "chest_fragment_ftue", "show", card.Kind, card.assetId);
        Thing.SetReward(new(Enum.Parse<TokkaraPassReward.RewardType>(card.Kind), card.assetId, 1));
        AssetName.UpdateTokenAndRefresh(card.Item.Title);
        FtueOverlay.Clear();
        FtueOverlay.Add(Place, radius: 48);
        // The lobby's buttons may still move.
        Schedule(Follow, 0, .1f);
    }

    private static SceneObject? Way =>
        ActionController.Instance.GetLobbyComponentHolder()?.Object.Descendants(false).FirstOrDefault(item => item.Name == "inventory");

    private void Follow()
    {
        if (Way?.Frame.WorldBounds is not { } way) return;
        var parent = Place.Parent!;
        var (low, high) = (parent.ToLocal(new(way.X, way.Y)), parent.ToLocal(new(way.Right, way.Top)));
        (Place.Size, Place.LocalPosition) = (high - low, (low + high) / 2);
        FtueInventoryAlert.LocalPosition = Place.LocalPosition + new Vector2(70, -50);
    }

    private void OnInventory()
    {
        var card = ChestFTUE.Instance.FirstComplete!;
        ChestFTUE.Instance.EndFragmentFTUE();
        Hide();
        ActionShowInventoryPopup.Create(card.type).RunAction();
        ActionShowAssetPreviewPopup.Create(card.type, card.assetId).RunAction();
    }

    private void OnClickSkipFragmentFTUETutorial()
    {
        TW.StatsController.CountV2("button", 1, "chest_ftue_skip", "skip_fragment_ftue", "lobby_footer");
        SoundManager.Instance.PlayClickSound();
        ChestFTUE.Instance.EndFragmentFTUE();
        Hide();
    }

    public override bool OnBack()
    {
        OnClickSkipFragmentFTUETutorial();
        return true;
    }

    public void OnPopupDisable()
    {
        CancelAll();
        ChestFTUE.NullableInstance?.RequeuFragFTUE();
    }
}
