namespace Duzu;

/// <summary>The row of chests in the lobby.</summary>
public sealed class ChestSlotsUI : Component
{
    private const float Beat = .5f;

    [Bound] private ChestSlotComponent Ready = null!, Waiting = null!, Empty = null!;
    [Bound] private MoreChestSlots More = null!;
    private readonly List<(ChestSlotComponent View, (int, ChestSlotComponent) Shown)> slots_ = [];
    private (SceneObject? View, string Token) more_ = (null, "");

    protected override void OnEnabled() => Schedule(UpdateSlots, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    /// <summary>Only what has to look otherwise is replaced: somebody may be pressing the others.</summary>
    private void UpdateSlots()
    {
        var chests = ChestController.Instance.Chests.slots;
        for (var i = 0; i < chests.Length; i++)
        {
            var kind = ChestController.Instance.GetStatus(chests[i]) switch { ChestStatus.OPEN => Ready, ChestStatus.EMPTY => Empty, _ => Waiting };
            var now = (chests[i].number, kind);
            if (i < slots_.Count && slots_[i].Shown == now)
            {
                slots_[i].View.Refresh();
                continue;
            }
            var slot = Views.Copy(kind, Object);
            slot.Object.Name = $"Chest{i + 1}";
            slot.InitializeSlot(i);
            var old = i < slots_.Count ? slots_[i].View.Object : null;
            if ((old ?? more_.View) is { } next) slot.Object.SiblingIndex = next.SiblingIndex;
            old?.Destroy();
            if (old == null) slots_.Add((slot, now));
            else slots_[i] = (slot, now);
        }
        foreach (var (view, _) in slots_.Skip(chests.Length)) view.Object.Destroy();
        slots_.RemoveRange(chests.Length, slots_.Count - chests.Length);

        // Somewhere there is a place more to be had, for whoever hasn't got it.
        var source = chests.Length > 0 ? RewardSources.Find(TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT) : null;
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
    [Bound(Optional = true)] private SceneObject? Pointer = null, Hurry = null, Clip = null;
    [Bound(Optional = true)] private Label? Price = null;
    private int slot_;

    private WonChest Chest => ChestController.Instance.Chests.slots[slot_];

    public void InitializeSlot(int slot)
    {
        slot_ = slot;
        if (ChestContainer != null)
        {
            ChestContainer.Art = ChestController.Art(Chest.type);
            if (ChestController.Instance.FreshChests.Remove(Chest.number)) DropIn(ChestContainer.Frame);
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
        if (Time == null || Mark == null) return;
        var (chests, status) = (ChestController.Instance, ChestController.Instance.GetStatus(Chest));
        Pointer?.SetActive(status == ChestStatus.LOCKED && !chests.IsAnyUnlocking);
        Hurry?.SetActive(status == ChestStatus.UNLOCKING);
        Clip?.SetActive(AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.CHEST_TIMER));
        if (Price != null) Price.Text = Utils.GetLocaleNumber(chests.GetCashToOpen(Chest));
        Mark.Art = status switch { ChestStatus.UNLOCKING => "Art/clock", ChestStatus.QUEUED => "Art/hourglass", _ => "Art/lock" };
        if (Pointer?.ActiveSelf == true) Time.UpdateTokenAndRefresh("CHEST_UNLOCK");
        else Time.Text = LobbyCard.TimeText((ChestController.Instance.GetTimeLeft(Chest) + 999) / 1000);
    }

    private void OnClickChestSlot()
    {
        TW.StatsController.CountV2("button", 1, "slot", $"{ChestController.Instance.GetStatus(Chest)}", Chest.type);
        if (OpenButton != null)
        {
            Log.Watch(ChestPopup.Open(OpenButton, slot_, ChestContainer!.Frame));
            return;
        }
        SoundManager.Instance.PlayClickSound();
        if (Chest.type.Length == 0) Toast.Show("CHEST_WIN_ONE_HINT");
        else if (!Utils.CheckAndShowOfflinePopup() && PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP) is { } popup)
        {
            popup.GetComponent<ChestPopup>()!.InitializePopup(slot_);
            PopupController.Instance.ShowPopup(popup);
        }
    }
}
