using System.Collections;
using Duzu.Art;

namespace Duzu;

public enum ChestStatus { EMPTY = 0, LOCKED = 1, UNLOCKING = 2, OPEN = 3, QUABLE = 4, QUEUED = 5 }

/// <summary>The chests that the player has won. The server keeps them; they come with the player's record and every receipt.</summary>
public sealed class ChestController : AbstractController<ChestController>
{
    private readonly ChestBooks books_ = new();
    private long takenAt_;
    private bool isKnown_;
    private int toldOf_;

    public ChestSlots Chests { get; private set; } = new();
    /// <summary>The player hasn't seen these in their slots yet.</summary>
    public HashSet<int> FreshChests { get; } = [];
    public event Action? ChestsChanged;
    /// <summary>The number of the one won last.</summary>
    public int LastChest { get; private set; }
    public bool IsNewcomer => isKnown_ && LastChest == 0;

    protected override void Initialize() => ChestsChanged += RemindOfUnlocking;

    public void Take(ChestSlots chests)
    {
        (Chests, takenAt_) = (chests, Utils.MillisecondsNow());
        if (isKnown_) FreshChests.UnionWith(chests.slots.Select(chest => chest.number).Where(number => number > LastChest));
        (isKnown_, LastChest) = (true, chests.won);
        Log.Tell(ChestsChanged);
    }

    /// <summary>What a server says of them, or they have become.</summary>
    internal void Change(Action<ChestBooks> change)
    {
        change(books_);
        if (books_.IsKnown) Take(books_.Read());
    }

    public void Take(ChestsLogin told, bool isLogin = false) => Change(books => books.Take(told, isLogin));

    /// <summary>The table's word comes before any receipt.</summary>
    internal void OnWon(WinMeta? win)
    {
        if (win is { ChestSlot: { Length: > 0 } slot, ChestType: { Length: > 0 } type } && win.UserId == DuzuCache.Pid) Change(books => books.Win(slot, type, win.ChestCount ?? LastChest + 1));
    }

    /// <summary>The last one that no result has told of; null when there is none.</summary>
    internal WonChest? Untold => Chests.slots.Where(chest => chest.number > toldOf_ && FreshChests.Contains(chest.number)).MaxBy(chest => chest.number);
    internal void Tell(WonChest chest) => toldOf_ = chest.number;

    /// <summary>As requests name it.</summary>
    public static string SlotId(int slot) => $"{slot + 1}";

    public KnownChest? GetChestInfo(string type) => Array.Find(Chests.kinds, kind => kind.type == type);

    /// <summary>Until it's open. One that nobody unlocks needs all its time.</summary>
    public long GetTimeLeft(WonChest chest)
    {
        var whole = GetChestInfo(chest.type)?.timeToUnlock ?? 0;
        return chest.opensIn < 0 ? whole : Math.Clamp(chest.opensIn - (Utils.MillisecondsNow() - takenAt_), 0, whole);
    }

    public ChestStatus GetStatus(WonChest chest) =>
        chest.type.Length == 0 ? ChestStatus.EMPTY
        : chest.opensIn < 0 ? Waiting switch { 0 => ChestStatus.LOCKED, var waiting when waiting <= Chests.queue => ChestStatus.QUABLE, _ => ChestStatus.LOCKED }
        : GetTimeLeft(chest) == 0 ? ChestStatus.OPEN
        : chest.startsIn > Utils.MillisecondsNow() - takenAt_ ? ChestStatus.QUEUED : ChestStatus.UNLOCKING;

    /// <summary>Chests that unlock, or wait to.</summary>
    private int Waiting => Chests.slots.Count(chest => chest.type.Length > 0 && chest.opensIn >= 0 && GetTimeLeft(chest) > 0);

    public bool IsAnyUnlocking => Waiting > 0;
    /// <summary>What it costs not to wait.</summary>
    public int GetCashToOpen(WonChest chest) => GetChestInfo(chest.type)?.GetCashToUnlock(GetTimeLeft(chest)) ?? 0;
    public bool IsUnlockQueueFull => Waiting > Chests.queue;
    public int ReadyCount => Chests.slots.Count(chest => GetStatus(chest) == ChestStatus.OPEN);
    /// <summary>Who wins now gets no chest.</summary>
    public bool AreSlotsFull => Chests.slots.Length > 0 && Array.TrueForAll(Chests.slots, chest => chest.type.Length > 0);

    /// <summary>Before the game, while it can be helped.</summary>
    public void TellIfSlotsAreFull()
    {
        if (AreSlotsFull) Toast.Show("CHEST_SLOTS_FULL");
    }

    /// <summary>Until the store has more of one that the player can't buy today any more; 0 as long as they can.</summary>
    public long GetTimeUntilSold(KnownChest chest) => chest.buyCountRemaining == 0 ? Math.Max(0, chest.timeLeft - (Utils.MillisecondsNow() - takenAt_)) : 0;

    public static string Token(string type) => $"CHEST_{type}_TEXT_TOKEN";
    public static string Art(string type, bool isOpen = false) => Pictures.Find("chest", type, isOpen ? "open" : "") ?? "Art/chest";

    /// <summary>Another device may have changed them.</summary>
    public async Task Refresh()
    {
        if (await Server.Call<ChestsLogin>("/user/chests") is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>When the next one opens, or after a day when nobody unlocks any.</summary>
    private void RemindOfUnlocking()
    {
        Remind("chest_open", Chests.slots.FirstOrDefault(chest => GetStatus(chest) == ChestStatus.UNLOCKING), "CHEST_UNLOCK_TOKEN", GetTimeLeft);
        Remind("chests_waiting_unlock", Waiting > 0 ? null : Chests.slots.FirstOrDefault(chest => GetStatus(chest) == ChestStatus.LOCKED), "CHEST_AVAILABLE_UNLOCK_TOKEN", static _ => 86_400_000);
    }

    private static void Remind(string name, WonChest? chest, string text, Func<WonChest, long> after) => _TWSDK.NotificationHelper.Remind(name, Token(chest?.type ?? ""), text, chest == null ? 0 : after(chest));
}

public static partial class RewardSteps
{
    /// <summary>A perk has changed how many there may be.</summary>
    public static readonly bool ChestPerks = Granted.Add(rewards =>
    {
        if (rewards.perks.Exists(perk => perk.type is TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT or TokkaraPassReward.RewardType.CHEST_QUEUE)) Log.Watch(ChestController.Instance.Refresh());
    });
}

public static partial class ResultSteps
{
    private const float ReceiptTime = 4;

    // Whoever plays for the first time gets one in any case.
    public static readonly bool Chests = Add(game => game.MyRank == 1 || ChestController.Instance is { IsNewcomer: true } or { Untold: not null } ? TellOfChest(game) : null);

    private static IEnumerator TellOfChest(FinishedGame game)
    {
        var chests = ChestController.Instance;
        var until = Clock.Time + ReceiptTime;
        yield return Wait.Until(() => chests.Untold != null || Clock.Time > until);
        if (chests.Untold is not { } won) yield break;
        chests.Tell(won);
        TW.StatsController.CountV2("chest", 1, "chest_reward", $"{won.number}", won.type, $"{DuzuCache.Pid}_{won.number}");
        if (chests.AreSlotsFull) TW.StatsController.CountV2("chest", 1, "chest_reward", "", "slot_full", "", GameController.Instance.Game?.RoomId ?? "");
        yield return game.Bring(ChestController.Art(won.type), LanguageManager.Instance.GetText(ChestController.Token(won.type)));
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_RESULT_SCREEN, SOUNDPOOL.COMMON);
        Toast.Show("CHEST_WON", new() { ["CHEST"] = LanguageManager.Instance.GetText(ChestController.Token(won.type)) });
    }
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry Chests = new()
    {
        Name = "chests", Place = LobbyPlace.Row, View = "Widgets/ChestSlots", Picture = "Art/chest-gold", Token = "STORE_TAB_CHESTS",
        IsThere = () => ChestController.Instance.Chests.slots.Length > 0,
        Badge = () => ChestController.Instance.ReadyCount,
        Open = () => { },
    };
}
