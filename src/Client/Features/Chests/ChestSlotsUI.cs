namespace Duzu;

/// <summary>The row of chests in the lobby.</summary>
public sealed class ChestSlotsUI : Component
{
    private const float Beat = .5f;

    [Bound] private ChestSlotComponent OpenLayer = null!, UnlockLayer = null!, EmptyLayer = null!;
    [Bound] private MoreChestSlots GPEmptyLayer = null!;
    private readonly List<(ChestSlotComponent View, (string, ChestSlotComponent) Shown)> chestSlots = [];
    private (SceneObject? View, (string, string) Shown) more_ = (null, ("", ""));

    protected override void OnEnabled() => Schedule(UpdateSlots, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();

    /// <summary>Updates the slots. Only those that have to look different are replaced: the player may be pressing another one.</summary>
    private void UpdateSlots()
    {
        Chests.CheckAndUpdateUnlockQueue(false);
        var ids = VictoryChestModule.RowIds;
        for (var i = 0; i < ids.Count; i++)
        {
            var kind = Chests.GetStatus(ids[i]) switch { ChestStatus.OPEN => OpenLayer, ChestStatus.EMPTY => EmptyLayer, _ => UnlockLayer };
            var now = (UserController.GetCurrentUser()?.GetChestSlotAt(ids[i])?.chestId ?? "", kind);
            if (i < chestSlots.Count && chestSlots[i].Shown == now)
            {
                chestSlots[i].View.Refresh();
                continue;
            }
            var slot = Views.Copy(kind, Object);
            slot.Object.Name = $"Chest{ids[i]}";
            slot.InitializeSlot(ids[i]);
            var old = i < chestSlots.Count ? chestSlots[i].View.Object : null;
            if ((old ?? more_.View) is { } next) slot.Object.SiblingIndex = next.SiblingIndex;
            Remove(old);
            if (old == null) chestSlots.Add((slot, now));
            else chestSlots[i] = (slot, now);
        }
        foreach (var (view, _) in chestSlots.Skip(ids.Count)) Remove(view.Object);
        chestSlots.RemoveRange(ids.Count, chestSlots.Count - ids.Count);

        var source = VictoryChestModule.IsRowKnown || DuzuCache.MoreChests.Length == 0 ? FindMore(ids.Count) : DuzuCache.MoreChests;
        if (VictoryChestModule.IsRowKnown) DuzuCache.MoreChests = source;
        // A season's name may be read later than the row.
        var (art, token) = source.Split('|') is [var picture, var name] ? (picture, TWLanguageManager.Instance.KnownOr(name, "")) : ("", "");
        if ((art, token) == more_.Shown) return;
        Remove(more_.View);
        var more = art.Length == 0 ? null : Views.Copy(GPEmptyLayer, Object);
        more?.Init(art, token);
        more_ = (more?.Object, (art, token));
    }

    /// <summary>
    /// The picture and the name of the feature that gives the missing slot; <see cref="DuzuCache.AllChests"/> when the player has all slots.
    /// </summary>
    private static string FindMore(int places) => places == ChestController.TOTAL_CHEST_SLOTS ? DuzuCache.AllChests
        : MoreChestSlots.Source is { } source ? $"{source.Art}|{source.Token}" : "";

    /// <summary>Destroys a slot, and hides it at once: it's destroyed only at the end of the frame, and would take room in the row until then.</summary>
    private static void Remove(SceneObject? slot)
    {
        slot?.SetActive(false);
        slot?.Destroy();
    }
}

/// <summary>A chest slot that the player doesn't have yet.</summary>
public sealed class MoreChestSlots : Component
{
    [Bound] private Picture SeasonIcon = null!;
    [Bound] private Label Title = null!;

    internal static RewardSource? Source => RewardSources.FindAny(TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT);

    /// <param name="art">The picture of the feature that gives the slot.</param>
    /// <param name="token">The token of the feature's name.</param>
    public void Init(string art, string token)
    {
        SeasonIcon.Art = art;
        Title.UpdateTokenAndRefresh(token);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        if (Source is { } source) source.Show();
        else Utils.CheckAndShowOfflinePopup(OnPressed);
    }
}

/// <summary>One slot of the row: free, locked, unlocking or ready.</summary>
public sealed class ChestSlotComponent : Component
{
    [Bound(Optional = true)] private Picture? ChestContainer = null;
    [Bound(Optional = true)] private Picture? TimerClockNew = null;
    [Bound(Optional = true)] private Label? TimerTextNew = null;
    [Bound(Optional = true)] private Button? OpenButton = null;
    /// <summary>Shown when no chest is unlocking, and this one could. <see cref="SpeedUpBanner"/> says that a clip can shorten the time.</summary>
    [Bound(Optional = true)] private SceneObject? TapToUnlockPointer = null, OpenNowLayer = null, SpeedUpBanner = null, OfflineOverlay = null;
    [Bound(Optional = true)] private Label? Price = null, TimeToUnlockQuable = null;
    [Bound(Optional = true)] private SceneObject? TimerContainerNew = null, TapToQueueText = null, QueuedText = null;
    private string slotIndex = "";

    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();
    private Chest? Chest => UserController.GetCurrentUser()?.GetChestSlotAt(slotIndex);

    public void InitializeSlot(string slot)
    {
        slotIndex = slot;
        if (ChestContainer != null && Chest is { } chest)
        {
            ChestContainer.Art = ChestController.Art(chest.chestType);
            if (chest.isFresh) DropIn(ChestContainer.Frame);
            chest.isFresh = false;
        }
        Refresh();
    }

    private void DropIn(Frame chest)
    {
        TW.StatsController.CountV2("debug", 1, "chest_drop", Chest!.chestType, Chest.chestId);
        var place = chest.AnchoredPosition;
        chest.AnchoredPosition = place with { Y = place.Y + 260 };
        chest.MoveAnchored(place, .55f).Ease(Ease.OutBounce).Delay(.4f);
        Tween.Call(.6f, () => SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_DROP_RESULT_SCREEN, SOUNDPOOL.COMMON)).Target(chest.Object);
    }

    public void Refresh()
    {
        OfflineOverlay?.SetActive(NetworkController.Instance.IsUserOffline());
        SetState(Chests.GetStatus(slotIndex));
    }

    private void SetState(ChestStatus status)
    {
        if (Chest is not { } chest) return;
        TimerContainerNew?.SetActive(status is not (ChestStatus.QUABLE or ChestStatus.QUEUED));
        TapToQueueText?.SetActive(status == ChestStatus.QUABLE);
        QueuedText?.SetActive(status == ChestStatus.QUEUED);
        if (TimeToUnlockQuable != null) TimeToUnlockQuable.Text = LobbyCard.TimeText((Chests.GetTimeLeft(slotIndex) + 999) / 1000);
        if (TimerTextNew == null || TimerClockNew == null) return;
        TapToUnlockPointer?.SetActive(status == ChestStatus.LOCKED && !Chests.IsAnotherChestInProgress(slotIndex));
        OpenNowLayer?.SetActive(status == ChestStatus.UNLOCKING);
        UpdateSpeedUpBanner(chest);
        if (Price != null) Price.Text = Utils.GetLocaleNumber(Chests.GetCashToOpen(slotIndex));
        TimerClockNew.Art = status == ChestStatus.UNLOCKING ? "Art/clock" : "Art/lock";
        // The word has the room to itself: it's long in some languages.
        TimerClockNew.Object.SetActive(TapToUnlockPointer?.ActiveSelf != true);
        if (TapToUnlockPointer?.ActiveSelf == true) TimerTextNew.UpdateTokenAndRefresh("CHEST_UNLOCK");
        else TimerTextNew.Text = LobbyCard.TimeText((Chests.GetTimeLeft(slotIndex) + 999) / 1000);
    }

    /// <summary>Shows whether a clip can shorten the chest's time.</summary>
    private void UpdateSpeedUpBanner(Chest chest) =>
        SpeedUpBanner?.SetActive(Chests.IsUserEligibleForAds() && Chests.IsChestAvailableForAds(chest) && Chests.HasNotReachedMargin(chest)
            && Chests.HasNotCrossedChestAdsLimit());

    private void OnClickChestSlot()
    {
        TW.StatsController.CountV2("button", 1, "slot", $"{Chests.GetStatus(slotIndex)}", $"{Chests.GetCashToOpen(slotIndex)}", Chest?.chestId ?? "",
            NetworkController.Instance.IsUserOffline() ? "offline" : "online");
        if (OpenButton != null)
        {
            if (Chest != null) Log.Watch(ChestPopup.Open(OpenButton, slotIndex, ChestContainer!.Frame));
            return;
        }
        SoundManager.Instance.PlayClickSound();
        if (Chest is not { } chest)
        {
            TW.StatsController.CountV2("button", 1, "empty_slot", $"{ChestStatus.EMPTY}");
            Toast.Show("CHEST_WIN_ONE_HINT");
        }
        else if (Utils.CheckAndShowOfflinePopup()) TW.StatsController.CountV2("popup", 1, "offline_chest", $"{Chests.GetStatus(slotIndex)}", chest.chestId);
        else if (PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP) is { } popup)
        {
            popup.GetComponent<ChestPopup>()!.InitializePopup(slotIndex);
            PopupController.Instance.ShowPopup(popup);
        }
    }
}
