namespace Duzu.Backend.Chests;

public sealed class ChestsState : PlayerState
{
    public sealed class Slot
    {
        /// <summary>The type of the chest in the slot; empty for a free one.</summary>
        public string type = "";
        public int number;
        /// <summary>When the chest begins to unlock and when it opens, in milliseconds since 1970; 0 as long as nobody unlocks it.</summary>
        public long startsAt, opensAt;
    }

    public Slot[] slots = [];
    /// <summary>The number of chests that the player has won so far.</summary>
    public int won;
    /// <summary>Until when there is one place more, and until when one more chest may wait.</summary>
    public long slotUntil, queueUntil;
    /// <summary>The day of the last purchases, since 1970; <see cref="bought"/> counts them by type.</summary>
    public long buyDay;
    public Dictionary<string, int> bought = [];
    /// <summary>The day of the last clips that have shortened the time, since 1970.</summary>
    public long clipDay;
    public int clips;
}

/// <summary>Gives chests to winners. They unlock one after the other, or at once for cash.</summary>
public sealed class ChestsFeature(PlayerStates states, Purses purses, Grants grants, ChestKinds kinds, ChestQueue queue, BonusItems bonus, Features features)
    : Feature
{
    private const int Slots = 4;
    private const string Clip = "Chest_Timer_Reduction";

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Change("/user/unlockChest", Unlock);
        routes.Change("/user/addToChestUnlockQueue", Queue);
        routes.Change("/user/openChest", Open);
        routes.Change("/user/grantBonusItem", BuyBonus);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var state = Read(call.Pid);
        // Set to unlock while the clock was ahead.
        if (ChestQueue.Line(state) is [var first, ..] && first.startsAt > Now)
        {
            MoveUp(state);
            states.Save(state);
        }
        user.AddPart(ChestsOf(state));
        user["chestFTUEEnabled"] = kinds.HasLesson;
        // At midnight there are more clips.
        user["time_remaining_in_next_collect"] = (ServerTime.LeftToday + 999) / 1000;
        var (document, version) = kinds.Tell(call.Pid);
        if (call["chestConfigVersion"] != version) (user["chest_config"], user["chest_config_version"]) = (document, version);
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt.AddPart(ChestsOf(call.Pid));

    /// <summary>Gives winners a chest if they have room for it, and one to whoever has played for the first time.</summary>
    public override void OnGameFinished(GameResult result)
    {
        var state = Read(result.Pid);
        if (!result.Won && state.won > 0 || Array.Find(state.slots, slot => slot.type.Length == 0) is not { } free) return;
        var type = state.won++ == 0 ? ChestType.STARTER : kinds.Draw(result.Bet);
        (free.type, free.number) = ($"{type}", state.won);
        // What needs no time needs no unlocking either.
        if (TimeOf(state, free) == 0) free.startsAt = free.opensAt = Now;
        states.Save(state);
        (result.Win.ChestSlot, result.Win.ChestCount, result.Win.ChestType) = (ChestQueue.SlotOf(state, free), state.won, free.type);
    }

    /// <summary>Shortens the time of the chest for which a clip was watched, and so of those that wait for it.</summary>
    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement != Clip) return false;
        var state = Read(call.Pid);
        if (ClipsToday(state) >= kinds.ClipsPerDay(call.Pid)) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        if (!int.TryParse(parameters.GetValueOrDefault("slotIndex"), out var place)
            || state.slots.ElementAtOrDefault(place - 1) is not { type.Length: > 0, opensAt: > 0 } chest || chest.startsAt > Now)
            throw new ApiException(ReturnCode.Error, "CHEST_IS_GONE");
        // Its time was over before the clip's.
        if (chest.opensAt <= Now) return true;
        (state.clips, state.clipDay) = (ClipsToday(state) + 1, ServerTime.Today);
        chest.opensAt = Math.Max(Now, chest.opensAt - KindOf(state, chest).SavedByClip);
        MoveUp(state);
        states.Save(state);
        return true;
    }

    private static int ClipsToday(ChestsState state) => state.clipDay == ServerTime.Today ? state.clips : 0;

    private ChestsState Read(string pid)
    {
        var state = states.Read<ChestsState>(pid);
        var places = Slots + (state.slotUntil > Now ? 1 : 0);
        if (state.slots.Length < places)
            state.slots = [.. state.slots, .. Enumerable.Range(state.slots.Length, places - state.slots.Length).Select(_ => new ChestsState.Slot())];
        // A chest stays in a place that is gone until it's opened.
        while (state.slots.Length > places && state.slots[^1].type.Length == 0) state.slots = state.slots[..^1];
        return state;
    }

    private ChestKind KindOf(ChestsState state, ChestsState.Slot slot) => kinds.For(state.Pid)[Enum.Parse<ChestType>(slot.type)];
    private long TimeOf(ChestsState state, ChestsState.Slot slot) => KindOf(state, slot).Milliseconds;

    private static ChestsState.Slot Find(ApiCall call, ChestsState state, string slot, string type, int? number)
    {
        if (!int.TryParse(slot, out var place) || state.slots.ElementAtOrDefault(place - 1) is not { type.Length: > 0 } chest || chest.type != type)
            throw new ApiException(ReturnCode.Error, "CHEST_IS_GONE");
        call.MustHaveSeen(number, chest.number, "CHEST_IS_GONE");
        return chest;
    }

    private ChestUnlockResponse Unlock(ApiCall call)
    {
        var (state, asked) = (Read(call.Pid), call.Read<UnlockChest>());
        var chest = Find(call, state, asked.slot_id, asked.chest_type, asked.number);
        if (chest.opensAt == 0)
        {
            if (ChestQueue.Line(state).Length > 0) throw new ApiException(ReturnCode.Error, "CHEST_QUEUE_FULL");
            Start(state, chest, Now);
            states.Save(state);
        }
        return new() { slotId = asked.slot_id, chestType = chest.type, timeToUnlock = Math.Max(0, chest.opensAt - Now) };
    }

    /// <summary>Queues a chest, which begins when those before it are open.</summary>
    private UnlockQueueResponse Queue(ApiCall call)
    {
        var (state, asked) = (Read(call.Pid), call.Read<QueueChest>());
        var chest = Find(call, state, asked.slotId, asked.chestType, asked.number);
        if (chest.opensAt == 0)
        {
            var line = ChestQueue.Line(state);
            if (line.Length > queue.MostOf(state)) throw new ApiException(ReturnCode.Error, "CHEST_QUEUE_FULL");
            Start(state, chest, line.Length == 0 ? Now : line[^1].opensAt);
            states.Save(state);
        }
        return new() { queuedItem = ChestQueue.Wait(state, chest) };
    }

    private void Start(ChestsState state, ChestsState.Slot chest, long at) => (chest.startsAt, chest.opensAt) = (at, at + TimeOf(state, chest));

    private ChestOpenResponse Open(ApiCall call)
    {
        var (state, asked) = (Read(call.Pid), call.Read<OpenChest>());
        var chest = Find(call, state, asked.slot_id, asked.chest_type, asked.number);
        var type = Enum.Parse<ChestType>(chest.type);
        var left = chest.opensAt == 0 ? TimeOf(state, chest) : Math.Min(TimeOf(state, chest), chest.opensAt - Now);
        if (left > 0)
        {
            var price = kinds.For(call.Pid)[type].GetCashToUnlock(left);
            if (asked.cash_amount is not > 0) throw new ApiException(ReturnCode.Error, "CHEST_STILL_LOCKED");
            if (price > asked.cash_amount) throw new ApiException(ReturnCode.Error, SeenAttribute.Changed);
            purses.Spend(call.Pid, $"{type} chest opened early", cash: price);
        }
        var wasUnlocking = chest.opensAt > Now;
        state.slots[Array.IndexOf(state.slots, chest)] = new();
        if (wasUnlocking) MoveUp(state);
        states.Save(state);
        grants.Give(call, "won chest", ChestReward.Promise(type));
        features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Chest));
        if (type != ChestType.STARTER && bonus.Draw(call.Pid, chest.number) is { } offer)
            call.Granted["chests"][^1]["rewards"]["rewards"]["mysteryItem"] = Records.ToNode(offer.ToMysteryItem());
        return new();
    }

    /// <summary>Sells what the last chest offers. The offer and its price stay as they were read until it's taken.</summary>
    private BonusItemPurchaseResponse BuyBonus(ApiCall call)
    {
        var (offer, asked) = (bonus.Sold(call.Pid), call.Read<BuyBonusItem>());
        call.MustHaveSeen(asked.chest, offer.chest, "BONUS_ITEM_GONE");
        call.MustHaveSeen(asked.cost, offer.cost);
        purses.Spend(call.Pid, "bonus item", cash: offer.cost);
        grants.Give(call, "bonus item", BonusItemReward.Promise);
        return new() { bonusItem = offer.ToMysteryItem() };
    }

    /// <summary>Sells the store's chests, which open at once.</summary>
    public override object? Sell(ApiCall call, PurchaseWithGameCurrency asked)
    {
        if (asked.purchaseItem != PurchaseItems.CHEST_ON_STORE) return null;
        if (!Enum.TryParse<ChestType>(asked.chestType, out var type) || kinds.For(call.Pid)[type] is not { Price: > 0 } kind)
            throw new ApiException(ReturnCode.Error, "CHEST_IS_NOT_SOLD");
        call.MustHaveSeen(asked.price, kind.Price);
        if (!int.TryParse(asked.purchase_amount, out var agreed) || kind.Price > agreed) throw new ApiException(ReturnCode.Error, "CHEST_IS_NOT_SOLD");
        var state = Read(call.Pid);
        if (LeftToday(state, type) == 0) throw new ApiException(ReturnCode.Error, "CHEST_SOLD_OUT");
        call.MustHaveSeen(asked.had, state.bought.GetValueOrDefault($"{type}"), "SOMETHING_WENT_WRONG");
        state.bought[$"{type}"] = state.bought.GetValueOrDefault($"{type}") + 1;
        states.Save(state);
        purses.Spend(call.Pid, $"{type} chest", cash: kind.Price);
        grants.Give(call, "bought chest", ChestReward.Promise(type));
        return new ChestOpenResponse { store_chest_meta = Sold(state) };
    }

    /// <summary>How many more of a type can be bought today; -1 for no limit.</summary>
    private int LeftToday(ChestsState state, ChestType type)
    {
        if (state.buyDay != ServerTime.Today) (state.buyDay, state.bought) = (ServerTime.Today, []);
        return kinds.For(state.Pid)[type].PerDay is > 0 and var most ? Math.Max(0, most - state.bought.GetValueOrDefault($"{type}")) : -1;
    }

    /// <summary>Moves up the chests in the queue: none waits for a chest that is gone.</summary>
    private void MoveUp(ChestsState state)
    {
        var free = Now;
        foreach (var chest in ChestQueue.Line(state))
        {
            if (chest.startsAt > free) Start(state, chest, free);
            free = chest.opensAt;
        }
    }

    private ChestsLogin ChestsOf(string pid) => ChestsOf(Read(pid));

    private ChestsLogin ChestsOf(ChestsState state) => new()
    {
        chestSlots = state.slots.Index().Where(slot => slot.Item.type.Length > 0).ToDictionary(slot => $"{slot.Index + 1}", slot => new Chest
        {
            chestId = $"{state.Pid}_{slot.Item.number}", chestType = slot.Item.type,
            opensAfterMilliseconds = slot.Item.opensAt == 0 || slot.Item.startsAt > Now ? null : Math.Max(0, slot.Item.opensAt - Now),
        }),
        unlockChestQueueData = queue.QueueOf(state),
        store_chest_meta = Sold(state), chestAdsWatchedToday = ClipsToday(state),
    };

    private StoreChestMeta Sold(ChestsState state) => new()
    {
        // Clients know whether they have told the player.
        shouldShowToolTip = true,
        chestData = kinds.For(state.Pid).Where(kind => kind.Value.Price > 0).ToDictionary(kind => $"{kind.Key}", kind => new StoreChestOffer
        {
            buyCountLeft = LeftToday(state, kind.Key), timeLeft = ServerTime.LeftToday, bought = state.bought.GetValueOrDefault($"{kind.Key}"),
        }),
    };
}
