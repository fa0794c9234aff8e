/*
 * Gives players chests for their games, keeps them in numbered places, and opens them once their
 * time has passed or cash has paid for the rest. It also sells chests and bonus items for cash.
 * Requests get the state from Read, which first fits the number of places to what the player has
 * now. Chests being unlocked form a chain in which each starts when the one before it opens, so
 * whatever takes one out of the chain has to call MoveUp. Times are stored as absolute
 * milliseconds, and Tell turns them into time left.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Chests;

public sealed class ChestsState : PlayerState
{
    /// <summary>
    /// With a type set, a chest is locked while opensAt is 0, waits in line while startsAt is
    /// ahead, unlocks until opensAt, and is ready from then on.
    /// </summary>
    public sealed class Slot
    {
        /// <summary>Empty for a free one.</summary>
        public string type = "";
        /// <summary>
        /// The value of won when the chest was given. Find compares it, so a late request for an
        /// earlier chest can't hit a newer one in the same place.
        /// </summary>
        public int number;
        /// <summary>Milliseconds since 1970; 0 as long as nobody unlocks it.</summary>
        public long startsAt, opensAt;
    }

    public Slot[] slots = [];
    /// <summary>Chests that the player has won so far.</summary>
    public int won;
    /// <summary>Until then there is one place more, and one more chest may wait.</summary>
    public long slotUntil, queueUntil;
    /// <summary>Since 1970, and how many of each type were bought on it.</summary>
    public long buyDay;
    /// <summary>
    /// Keyed by the name of the type, and only valid for buyDay: LeftToday empties it on another
    /// day.
    /// </summary>
    public Dictionary<string, int> bought = [];
}

/// <summary>Chests for winners. They unlock one after the other, or at once for cash.</summary>
public sealed class ChestsFeature(PlayerStates states, Purses purses, Grants grants, ChestKinds kinds, BonusItems bonus, Features features) : Feature
{
    private const long Day = 86_400_000;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Read("/user/chests", call => Tell(call.Pid));
        routes.Change("/user/unlockChest", Unlock);
        routes.Change("/user/openChest", Open);
        routes.Change("/store/buyChest", Buy);
        routes.Change("/user/grantBonusItem", BuyBonus);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var state = Read(call.Pid);
        // Set to unlock while the clock was ahead.
        if (Line(state) is [var first, ..] && first.startsAt > Now)
        {
            // The first in line has nothing to wait for: it starts now and the others close up
            // behind it.
            MoveUp(state);
            states.Save(state);
        }
        user["chests"] = Records.ToNode(Tell(state));
        user["chestFTUEEnabled"] = kinds.HasLesson;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["chests"] = Records.ToNode(Tell(call.Pid));

    /// <summary>Winners get one if they have room for it, and whoever has played for the first time.</summary>
    public override void OnGameFinished(GameResult result)
    {
        var state = Read(result.Pid);
        // A lost game brings a chest only while none has been given yet. Without a free place
        // nothing changes, won included, so the first chest can still come after a later game.
        if (!result.Won && state.won > 0 || Array.Find(state.slots, slot => slot.type.Length == 0) is not { } free) return;
        // The old value of won picks the type, the raised one becomes the number: the first chest
        // is a STARTER with number 1.
        var type = state.won++ == 0 ? ChestType.STARTER : kinds.Draw(result.Bet);
        (free.type, free.number) = ($"{type}", state.won);
        // What needs no time needs no unlocking either.
        if (TimeOf(free) == 0) free.startsAt = free.opensAt = Now;
        states.Save(state);
    }

    private ChestsState Read(string pid)
    {
        var state = states.Read<ChestsState>(pid);
        var places = kinds.Slots + (state.slotUntil > Now ? 1 : 0);
        // New places are added at the end, since clients name a chest by its index and the others
        // mustn't shift.
        if (state.slots.Length < places) state.slots = [.. state.slots, .. Enumerable.Range(state.slots.Length, places - state.slots.Length).Select(_ => new ChestsState.Slot())];
        // A chest stays in a place that is gone until it's opened.
        while (state.slots.Length > places && state.slots[^1].type.Length == 0) state.slots = state.slots[..^1];
        return state;
    }

    private int QueueOf(ChestsState state) => kinds.Queue + (state.queueUntil > Now ? 1 : 0);
    /// <summary>
    /// Only for places with a chest: parsing an empty type throws.
    /// </summary>
    private ChestKind KindOf(ChestsState.Slot slot) => kinds[Enum.Parse<ChestType>(slot.type)];
    private long TimeOf(ChestsState.Slot slot) => KindOf(slot).Milliseconds;

    /// <summary>
    /// An index out of range, a free place and another number all end in the same error. Callers
    /// may then use the index on slots without checking it.
    /// </summary>
    private static ChestsState.Slot Find(ChestsState state, int slot, int number) =>
        state.slots.ElementAtOrDefault(slot) is { type.Length: > 0 } chest && chest.number == number ? chest : throw new ApiException(ReturnCode.Error, "CHEST_IS_GONE");

    private ChestSlots Unlock(ApiCall call)
    {
        var (state, asked) = (Read(call.Pid), call.Read<UnlockChest>());
        var chest = Find(state, asked.slot, asked.number);
        // Asking again for a chest that is already in line, or ready, changes nothing and gets the
        // same answer.
        if (chest.opensAt == 0)
        {
            var line = Line(state);
            // The one that unlocks isn't counted as waiting. With a queue of 1, a line of one
            // chest takes another, and a line of two is full.
            if (line.Length > QueueOf(state)) throw new ApiException(ReturnCode.Error, "CHEST_QUEUE_FULL");
            // If the last in line opens at 10:00, a chest of three hours starts then and opens at
            // 13:00.
            Start(chest, line.Length == 0 ? Now : line[^1].opensAt);
            states.Save(state);
        }
        return Tell(state);
    }

    private void Start(ChestsState.Slot chest, long at) => (chest.startsAt, chest.opensAt) = (at, at + TimeOf(chest));

    /// <summary>Those that unlock or wait to, in that order.</summary>
    private static ChestsState.Slot[] Line(ChestsState state) => [.. state.slots.Where(slot => slot.opensAt > Now).OrderBy(slot => slot.opensAt)];

    private ChestSlots Open(ApiCall call)
    {
        var (state, asked) = (Read(call.Pid), call.Read<OpenChest>());
        var chest = Find(state, asked.slot, asked.number);
        var type = Enum.Parse<ChestType>(chest.type);
        // Waiting for others isn't charged. A three-hour chest that opens in five hours costs
        // three hours, and one that opens in one hour costs one. Zero or less means that it's
        // ready.
        var left = chest.opensAt == 0 ? TimeOf(chest) : Math.Min(TimeOf(chest), chest.opensAt - Now);
        if (left > 0)
        {
            var price = ChestInfoOf(type).GetCashToUnlock(left);
            // The client sends the most it agreed to pay, so with 0 it can only open a chest that
            // costs nothing now.
            if (price > asked.cash) throw new ApiException(ReturnCode.Error, "CHEST_STILL_LOCKED");
            purses.Spend(call.Pid, $"{type} chest opened early", cash: price);
        }
        // Has to be noted before the place is emptied; a chest outside the line leaves no gap to
        // close.
        var wasUnlocking = chest.opensAt > Now;
        state.slots[asked.slot] = new();
        if (wasUnlocking) MoveUp(state);
        // Comes before the grant, because a reward like ChestTimeReward reads and saves this state
        // itself, and saving afterwards could undo its work.
        states.Save(state);
        grants.Give(call, "won chest", ChestReward.Promise(type));
        features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Chest));
        // The offer is put into the last chest granted, so this has to follow Give.
        if (type != ChestType.STARTER && bonus.Draw(call.Pid) is { } offer) call.Granted["chests"][^1]["rewards"]["rewards"]["mysteryItem"] = Records.ToNode(offer.Tell());
        return Tell(state);
    }

    private MysteryItemData BuyBonus(ApiCall call)
    {
        var offer = bonus.Offered(call.Pid);
        // Nobody pays more than they have read.
        if (offer.cost > call.Read<BuyBonusItem>().cash) throw new ApiException(ReturnCode.Error, "BONUS_ITEM_GONE");
        purses.Spend(call.Pid, "bonus item", cash: offer.cost);
        grants.Give(call, "bonus item", BonusItemReward.Promise);
        return offer.Tell();
    }

    private ChestSlots Buy(ApiCall call)
    {
        var asked = call.Read<BuyChest>();
        // TryParse also accepts plain numbers, so the lookup has to rule out values that are no
        // known type. A price of 0 marks a chest that isn't for sale.
        if (!Enum.TryParse<ChestType>(asked.type, out var type) || !kinds.All.TryGetValue(type, out var kind) || kind.Price <= 0 || kind.Price > asked.cash)
            throw new ApiException(ReturnCode.Error, "CHEST_IS_NOT_SOLD");
        var state = Read(call.Pid);
        // Also starts the new day's count, so it has to run before the count goes up. No limit is
        // -1 and passes.
        if (LeftToday(state, type) == 0) throw new ApiException(ReturnCode.Error, "CHEST_SOLD_OUT");
        state.bought[$"{type}"] = state.bought.GetValueOrDefault($"{type}") + 1;
        states.Save(state);
        purses.Spend(call.Pid, $"{type} chest", cash: kind.Price);
        grants.Give(call, "bought chest", ChestReward.Promise(type));
        return Tell(call.Pid);
    }

    /// <summary>How many more can be bought; -1 for no limit.</summary>
    private int LeftToday(ChestsState state, ChestType type)
    {
        // Days change at midnight UTC. Nothing is saved here: Tell repeats this whenever it needs
        // to, and Buy saves it with its new count.
        if (state.buyDay != Now / Day) (state.buyDay, state.bought) = (Now / Day, []);
        // With 3 a day and 1 bought, 2 are left. Max covers a limit that was lowered below what
        // the player has already bought today.
        return kinds[type].PerDay is > 0 and var most ? Math.Max(0, most - state.bought.GetValueOrDefault($"{type}")) : -1;
    }

    /// <summary>Nobody waits for a chest that is gone.</summary>
    private void MoveUp(ChestsState state)
    {
        // Starts only move earlier, and a chest that is already unlocking keeps its times. At 100,
        // chests set for 160 to 200 and 200 to 260 move to 100 to 140 and 140 to 200.
        var free = Now;
        foreach (var chest in Line(state))
        {
            if (chest.startsAt > free) Start(chest, free);
            free = chest.opensAt;
        }
    }

    private ChestSlots Tell(string pid) => Tell(Read(pid));

    /// <summary>
    /// A locked chest has -1 for both times, which keeps it apart from a ready one with 0.
    /// </summary>
    private ChestSlots Tell(ChestsState state) => new()
    {
        slots = [.. state.slots.Select(slot => new WonChest
        {
            type = slot.type, number = slot.number,
            startsIn = slot.opensAt == 0 ? -1 : Math.Max(0, slot.startsAt - Now), opensIn = slot.opensAt == 0 ? -1 : Math.Max(0, slot.opensAt - Now),
        })],
        won = state.won, queue = QueueOf(state),
        kinds = [.. kinds.All.Keys.Select(type =>
        {
            var info = ChestInfoOf(type);
            (info.buyCountRemaining, info.timeLeft) = (LeftToday(state, type), Day - Now % Day);
            return info;
        })],
    };

    /// <summary>
    /// Open takes its price from this same object, so the charge rests on the figures that the
    /// client is shown. Each call makes a new one, which Tell can fill in further.
    /// </summary>
    private ChestInfo ChestInfoOf(ChestType type) => new()
    {
        type = $"{type}", timeToUnlock = kinds[type].Milliseconds, cashPerHour = kinds[type].CashPerHour, price = kinds[type].Price, coins = kinds[type].Coins, cash = kinds[type].Cash,
        always = kinds[type].Always.ToNode(), perhaps = [.. kinds[type].Perhaps.Select(chance => new ChestChance { percent = chance.Percent, reward = chance.Reward.ToNode() })],
    };
}
