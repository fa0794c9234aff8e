namespace Duzu;

/// <summary>The row of chests in the lobby.</summary>
public sealed class ChestSlotsUI : Component
{
    private const float Beat = .5f;

    [Bound] private ChestSlotComponent Ready = null!, Waiting = null!, Empty = null!;
    [Bound] private MoreChestSlots More = null!;
    private readonly List<(ChestSlotComponent View, (string, ChestSlotComponent) Shown)> slots_ = [];
    private (SceneObject? View, string Token) more_ = (null, "");

    protected override void OnEnabled() => Schedule(UpdateSlots, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();

    /// <summary>Only what has to look otherwise is replaced: somebody may be pressing the others.</summary>
    private void UpdateSlots()
    {
        Chests.CheckAndUpdateUnlockQueue(false);
        var ids = Chests.SlotIds;
        for (var i = 0; i < ids.Count; i++)
        {
            var kind = Chests.GetStatus(ids[i]) switch { ChestStatus.OPEN => Ready, ChestStatus.EMPTY => Empty, _ => Waiting };
            var now = (UserController.GetCurrentUser()?.GetChestSlotAt(ids[i])?.chestId ?? "", kind);
            if (i < slots_.Count && slots_[i].Shown == now)
            {
                slots_[i].View.Refresh();
                continue;
            }
            var slot = Views.Copy(kind, Object);
            slot.Object.Name = $"Chest{ids[i]}";
            slot.InitializeSlot(ids[i]);
            var old = i < slots_.Count ? slots_[i].View.Object : null;
            if ((old ?? more_.View) is { } next) slot.Object.SiblingIndex = next.SiblingIndex;
            old?.Destroy();
            if (old == null) slots_.Add((slot, now));
            else slots_[i] = (slot, now);
        }
        foreach (var (view, _) in slots_.Skip(ids.Count)) view.Object.Destroy();
        slots_.RemoveRange(ids.Count, slots_.Count - ids.Count);

        // Somewhere there is a place more to be had, for whoever hasn't got it.
        var source = ids.Count > 0 ? RewardSources.Find(TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT) : null;
        if ((source?.Token ?? "") == more_.Token) return;
        more_.View?.Destroy();
        var more = source == null ? null : Views.Copy(More, Object);
        more?.Init(source!);
        more_ = (more?.Object, source?.Token ?? "");
    }
}

/// <summary>A place for chests that the player doesn't have yet.</summary>
public sealed class MoreChestSlots : Component
{
    [Bound] private Picture Source = null!;
    [Bound] private Label Title = null!;
    private RewardSource source_ = null!;

    public void Init(RewardSource source)
    {
        (source_, Source.Art) = (source, source.Art);
        Title.UpdateTokenAndRefresh(source.Token);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        source_.Show();
    }
}

/// <summary>One slot of the row: free, locked, unlocking or ready.</summary>
public sealed class ChestSlotComponent : Component
{
    [Bound(Optional = true)] private Picture? ChestContainer = null;
    [Bound(Optional = true)] private Picture? Mark = null;
    [Bound(Optional = true)] private Label? Time = null;
    [Bound(Optional = true)] private Button? OpenButton = null;
    /// <summary>Nothing unlocks, though this one could; and what hurries the one that does.</summary>
    [Bound(Optional = true)] private SceneObject? Pointer = null, Hurry = null, SpeedUpBanner = null;
    [Bound(Optional = true)] private Label? Price = null;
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

    private static void DropIn(Frame chest)
    {
        var place = chest.AnchoredPosition;
        chest.AnchoredPosition = place with { Y = place.Y + 260 };
        chest.MoveAnchored(place, .55f).Ease(Ease.OutBounce).Delay(.4f);
        Tween.Call(.6f, () => SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_DROP_RESULT_SCREEN, SOUNDPOOL.COMMON)).Target(chest.Object);
    }

    public void Refresh()
    {
        if (Time == null || Mark == null || Chest is not { } chest) return;
        var status = Chests.GetStatus(slotIndex);
        Pointer?.SetActive(status == ChestStatus.LOCKED && !Chests.IsAnotherChestInProgress(slotIndex));
        Hurry?.SetActive(status == ChestStatus.UNLOCKING);
        SpeedUpBanner?.SetActive(Chests.IsUserEligibleForAds() && Chests.IsChestAvailableForAds(chest) && Chests.HasNotReachedMargin(chest) && Chests.HasNotCrossedChestAdsLimit());
        if (Price != null) Price.Text = Utils.GetLocaleNumber(Chests.GetCashToOpen(slotIndex));
        Mark.Art = status switch { ChestStatus.UNLOCKING => "Art/clock", ChestStatus.QUEUED => "Art/hourglass", _ => "Art/lock" };
        if (Pointer?.ActiveSelf == true) Time.UpdateTokenAndRefresh("CHEST_UNLOCK");
        else Time.Text = LobbyCard.TimeText((Chests.GetTimeLeft(slotIndex) + 999) / 1000);
    }

    private void OnClickChestSlot()
    {
        TW.StatsController.CountV2("button", 1, "slot", $"{Chests.GetStatus(slotIndex)}", $"{Chests.GetCashToOpen(slotIndex)}", Chest?.chestId ?? "", NetworkController.Instance.IsUserOffline() ? "offline" : "online");
        if (OpenButton != null)
        {
            if (Chest != null) Log.Watch(ChestPopup.Open(OpenButton, slotIndex, ChestContainer!.Frame));
            return;
        }
        SoundManager.Instance.PlayClickSound();
        if (Chest == null) Toast.Show("CHEST_WIN_ONE_HINT");
        else if (!Utils.CheckAndShowOfflinePopup() && PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP) is { } popup)
        {
            popup.GetComponent<ChestPopup>()!.InitializePopup(slotIndex);
            PopupController.Instance.ShowPopup(popup);
        }
    }
}
