using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Offers;

public sealed class LadderState : PlayerState
{
    public sealed class Climb
    {
        /// <summary>The number of the ladder's time: at another time the player begins at its foot.</summary>
        public int time;
        public int tier;
        /// <summary>How many clips were watched for the next step.</summary>
        public int clips;
        /// <summary>Whether the ladder's time is over, and the player has what was left.</summary>
        public bool isSettled;
    }

    public Dictionary<string, Climb> climbs = [];
}

/// <summary>Ladders of rewards that are taken one after the other. Whoever has paid for a step gets it, wherever they stand by then.</summary>
public sealed class LadderFeature(PlayerStates states, PlayerStore players, Grants grants, Items items, IMoneyPrices prices, ContentFiles content,
    Database database) : Feature
{
    /// <param name="Price">The price in rupees and in dollars; null when the step is free.</param>
    /// <param name="Clips">The clips to be watched before the step is free.</param>
    /// <param name="Rewards">The rewards, each with what takes its place for whoever has it already.</param>
    private sealed record Tier(Reward[][] Rewards, double[]? Price = null, int Clips = 0);

    /// <summary>What a ladder holds at one of its times.</summary>
    /// <param name="Theme">The ladder's folder in Themes: a scene, what its rails are made of, and its name.</param>
    /// <param name="Banner">The steps whose rewards are shown above the ladder.</param>
    private sealed record Edition(Tier[] Tiers, string Theme = "", int ThemeVersion = 1, int[]? Banner = null);

    /// <param name="Editions">The editions, of which each time has the next one.</param>
    /// <param name="NewForDays">For a newcomers' ladder, which has no time for all: the days after a player's first login in which it's offered.</param>
    /// <param name="Shows">How often the ladder shows itself; null for never.</param>
    private sealed record Ladder(Edition[] Editions, Recurring When = default, int NewForDays = 0, LadderSaleAutoPopupMeta? Shows = null) : IJsonOnDeserialized
    {
        /// <summary>The calendar of editions. They are known by their themes, so that they can change places in the list.</summary>
        public Schedule Schedule => new(When, [.. Editions.Select((edition, i) => edition.Theme.Length > 0 ? edition.Theme : $"{i}")],
            announced_.TotalHours);
        public Edition Find(string name) => Editions[Math.Max(0, Array.IndexOf(Schedule.Order, name))];

        public void OnDeserialized()
        {
            if (When.Hours <= 0 && NewForDays <= 0) throw new JsonException("A ladder has its time");
            if (Editions.Length == 0
                || Editions.Any(edition => edition.Tiers.Length == 0
                    || edition.Tiers.Any(tier => tier.Rewards.Length == 0 || tier.Rewards.Any(item => item.Length == 0)
                        || tier.Price != null && tier.Clips > 0)))
                throw new JsonException("Every step of a ladder brings something");
            if (Editions.SelectMany(edition => edition.Tiers).Any(tier => tier.Price is { } price && (price.Length != 2 || price.Min() <= 0)))
                throw new JsonException("Prices are in rupees and in dollars");
            if (Editions.Any(edition => edition.Tiers[0].Price != null)) throw new JsonException("The first step is free");
        }
    }

    private sealed class Ladders() : NamedRows<Ladder>([], [Sale, Starter]);

    private const string Sale = "ladder_sale", Starter = "starter_ladder", Clips = "ladder_sale_watch_ads";
    /// <summary>The time before a ladder at which players are told of it: what they read is what they get.</summary>
    private static readonly TimeSpan announced_ = TimeSpan.FromDays(1);

    private readonly ToldContent<Ladders> ladders_ = new(content, database, "ladders");
    private readonly ConcurrentDictionary<string, Turns> turns_ = [];

    /// <summary>A ladder as a player was told it. Its times are the same for everybody, except those of newcomers' ladders.</summary>
    private sealed record Offered(Ladder Told, Ladder Always, Turns Turns)
    {
        /// <summary>The ladder's time, counted from 0; null when the player isn't offered it.</summary>
        /// <param name="player">The player: newcomers' ladders go by their first login.</param>
        /// <param name="ahead">How far ahead to look: also for a ladder that begins by then.</param>
        public (int Time, DateTimeOffset From, DateTimeOffset Until)? TimeFor(Player player, TimeSpan ahead = default)
        {
            var (now, joined) = (ServerTime.Now, DateTimeOffset.FromUnixTimeMilliseconds(player.CreatedAt));
            if (Told.NewForDays > 0) return joined.AddDays(Told.NewForDays) is var until && now < until ? (0, joined, until) : null;
            return Turns.At(Always.Schedule, now) is { } turn && turn.From <= now + ahead ? (turn.Number - 1, turn.From, turn.Until) : null;
        }

        /// <summary>Whether one of the ladder's times has begun, or is the next one: nobody has been offered a later one yet.</summary>
        public bool HasBegun(int time) => Told.NewForDays > 0
            || time < (Turns.Next(Always.Schedule, ServerTime.Now) ?? Turns.Last(Always.Schedule, ServerTime.Now)).Number;

        /// <summary>The edition that is on at one of the ladder's times.</summary>
        public Edition At(int time) => Told.NewForDays > 0 ? Told.Editions[0] : Told.Find(Turns.Find(Always.Schedule, time + 1, ServerTime.Now).Value);
    }

    private Offered Offer(string name, Ladder told) =>
        new(told, told.NewForDays > 0 ? told : ladders_.Always.GetValueOrDefault(name, told), turns_.GetOrAdd(name, one => new(database, $"ladder {one}")));

    public override void Map(Routes routes)
    {
        routes.Change("/user/ladderSale/rewardCollect", call => Collect(call, Sale));
        routes.Change("/user/starterLadderSale/rewardCollect", call => Collect(call, Starter));
    }

    public override void OnLogin(ApiCall call, JSONNode user) => Settle(call.Player);
    public override void OnReceipt(ApiCall call, JSONNode receipt) => Settle(call.Player);

    /// <summary>
    /// Settles a ladder that is over: whoever has paid on it gets the free steps that were open to them, up to the next that costs something.
    /// </summary>
    private void Settle(Player player)
    {
        var (state, all) = (states.Read<LadderState>(player.Pid), ladders_.For(player.Pid));
        foreach (var (name, climb) in state.climbs)
        {
            if (climb.isSettled || !all.TryGetValue(name, out var told)) continue;
            var ladder = Offer(name, told);
            if (ladder.TimeFor(player)?.Time == climb.time) continue;
            climb.isSettled = true;
            states.Save(state);
            var tiers = ladder.At(climb.time).Tiers;
            Tier[] open = [.. tiers.Skip(climb.tier).TakeWhile((tier, i) => tier.Price == null && tier.Clips <= (i == 0 ? climb.clips : 0))];
            if (open.Length == 0 || tiers.Take(climb.tier).All(tier => tier.Price == null)) continue;
            (climb.tier, climb.clips) = (climb.tier + open.Length, 0);
            states.Save(state);
            grants.Send(player.Pid, name, name == Sale ? "LADDER_SALE" : "STARTER_LADDER", open.SelectMany(tier => Contents(player.Pid, tier)));
        }
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        Settle(call.Player);
        // Whoever has begun to climb goes on as it was then: on another ladder a step would come twice, or never.
        if (!Array.Exists([Sale, Starter], name => Find(call.Pid, name)?.Climb.tier > 0)) ladders_.Tell(call.Pid);
        answer.AddPart(new LadderLogin
        {
            ladderSaleClientPayload = LadderFor(call.Pid, Sale, call["ladderSaleConfigVersion"]),
            starterLadderPayload = LadderFor(call.Pid, Starter, call["starterLadderConfigVersion"]),
        });
    }

    /// <summary>A ladder at one of its times, and where a player stands on it.</summary>
    private sealed record Standing(string Name, Edition Edition, LadderSaleAutoPopupMeta? Shows, int Time, DateTimeOffset From, DateTimeOffset Until,
        LadderState State, LadderState.Climb Climb)
    {
        public string Id => $"{Name}.{Time}";
        public Tier[] Tiers => Edition.Tiers;
        public Tier? Next => Tiers.ElementAtOrDefault(Climb.tier);
    }

    /// <summary>Where a player stands on a ladder; null when they aren't offered it.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="name">The ladder.</param>
    /// <param name="ahead">How far ahead to look: whoever is there when the ladder begins needn't come again for it.</param>
    private Standing? Find(string pid, string name, TimeSpan ahead = default)
    {
        if (!ladders_.For(pid).TryGetValue(name, out var told)) return null;
        var ladder = Offer(name, told);
        if (ladder.TimeFor(players.Find(pid)!, ahead) is not var (time, from, until)) return null;
        var state = states.Read<LadderState>(pid);
        return new(name, ladder.At(time), ladder.Always.Shows, time, from, until, state, At(state, name, time));
    }

    private LadderSaleRewardResponse Collect(ApiCall call, string name)
    {
        var wanted = call.Read<CollectTier>();
        if (Find(call.Pid, name) is not { } on || on.Id != wanted.eventId) throw new ApiException(ReturnCode.Error, "LADDER_IS_OVER");
        // What was taken on another device isn't given again: this one learns where the player stands.
        if (wanted.tierId >= 0 && wanted.tierId < on.Climb.tier) return ProgressOf(on);
        if (wanted.tierId != on.Climb.tier || on.Next is not { Price: null } next)
            throw new ApiException(ReturnCode.BadParams, "That isn't the next step, or it's sold");
        if (on.Climb.clips < next.Clips) throw new ApiException(ReturnCode.Error, "AD_NOTE");
        (on.Climb.tier, on.Climb.clips) = (on.Climb.tier + 1, 0);
        states.Save(on.State);
        grants.Give(call, name, Contents(call.Pid, next));
        return ProgressOf(on);
    }

    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement != Clips) return false;
        var id = parameters.GetValueOrDefault("eventId", "");
        if (Find(call.Pid, id.Split('.')[0]) is not { } on || on.Id != id || $"{on.Climb.tier}" != parameters.GetValueOrDefault("tierId"))
            throw new ApiException(ReturnCode.Error, "LADDER_IS_OVER");
        if (on.Climb.clips < on.Next?.Clips) on.Climb.clips++;
        states.Save(on.State);
        return true;
    }

    /// <summary>What a step contains. Packs are called "LADDER.TIME.TIER".</summary>
    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        if (order.Pack.Split('.') is not [var name, var time, var number] || ladders_.Find(order, all => all.GetValueOrDefault(name)) is not { } told)
            return null;
        var ladder = Offer(name, told);
        if (!int.TryParse(time, NumberStyles.None, CultureInfo.InvariantCulture, out var when)
            || !int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out var tier)
            || !ladder.HasBegun(when) || ladder.At(when).Tiers.ElementAtOrDefault(tier) is not { Price: not null } sold)
            return null;
        var state = states.Read<LadderState>(order.Pid);
        if (state.climbs.GetValueOrDefault(name) is { } climb && climb.time == when && climb.tier == tier)
        {
            (climb.tier, climb.isSettled) = (climb.tier + 1, false);
            states.Save(state);
        }
        return Contents(order.Pid, sold);
    }

    /// <summary>Tells how the ladder stands after a purchase. What was paid for after its end is a purchase like others.</summary>
    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        if (pack.Split('.') is not [var name, _, _] || Find(call.Pid, name) is not { } on || !pack.StartsWith(on.Id + '.', StringComparison.Ordinal)) return;
        result.AddPart(name == Sale ? new LadderPurchase { ladderSaleIap = ProgressOf(on) } : new LadderPurchase { starterLadderIap = ProgressOf(on) });
    }

    private Reward[] Contents(string pid, Tier tier)
    {
        var has = items.Having(pid);
        return [.. tier.Rewards.Select(item => item.For(has))];
    }

    /// <summary>How far the player has climbed the ladder at one of its times. Steps that they took at another time are forgotten.</summary>
    private static LadderState.Climb At(LadderState state, string ladder, int time)
    {
        if (!state.climbs.TryGetValue(ladder, out var climb) || climb.time != time) state.climbs[ladder] = climb = new() { time = time };
        return climb;
    }

    private static LadderSaleRewardResponse ProgressOf(Standing on) => new() { tierId = on.Climb.tier, eventTimerData = TimesOf(on) };

    private static LadderTimes TimesOf(Standing on)
    {
        var (began, ends) = ((long)(on.From - ServerTime.Now).TotalMilliseconds, (long)(on.Until - ServerTime.Now).TotalMilliseconds);
        return new()
        {
            eventId = on.Id, time = new() { promotion_time = began, start_time = began, end_time = ends },
            purchaseInited = on.Name == Starter ? on.Tiers.Take(on.Climb.tier).Any(tier => tier.Price != null) : null,
        };
    }

    /// <param name="known">The version that the client has.</param>
    private LadderPayload? LadderFor(string pid, string name, string known)
    {
        if (Find(pid, name, announced_) is not { } on) return null;
        var config = ConfigOf(pid, on);
        var version = DocumentVersion.Of(config);
        return new()
        {
            progressPointer = on.Climb.tier, tierAdProgress = on.Climb.clips, eventTimerData = TimesOf(on),
            PopupAutoShowMeta = on.Shows, version = version, config = version == known ? null : config,
        };
    }

    private LadderSaleConfigData ConfigOf(string pid, Standing on)
    {
        var edition = on.Edition;
        return new()
        {
            BannerTierIds = edition.Banner ?? [], theme = edition.Theme.Length > 0 ? new() { bundle = edition.Theme, version = edition.ThemeVersion } : null,
            // Of steps that were taken the first choice is shown: the player has it by now.
            TierRewards = edition.Tiers.Index()
                .ToDictionary(tier => $"{tier.Index}",
                    tier => RewardOf(tier.Item, $"{on.Id}.{tier.Index}",
                        tier.Index < on.Climb.tier ? [.. tier.Item.Rewards.Select(item => item[0])] : Contents(pid, tier.Item))),
        };
    }

    private TierReward RewardOf(Tier tier, string pack, Reward[] rewards)
    {
        var told = new TierReward
        {
            reward = Reward.ToNode(rewards), PurchaseMeta = tier.Clips > 0 ? new() { Type = PurchaseType.ADS, Value = tier.Clips } : null,
        };
        if (tier.Price is not { } price) return told;
        told.IapPack = new() { pkgId = pack, prices = price };
        // What it costs in parts is the price before.
        var worth = rewards.Sum(prices.Worth);
        if (IapPack.PercentOff(price[^1], worth) is not (> 0 and var percent)) return told;
        var before = IapPack.PriceBefore(price[^1], worth);
        (told.DiscountIapPack, told.DiscountPercent) = (told.IapPack, percent);
        told.IapPack = new() { pkgId = pack, prices = [Math.Floor(price[0] * before / price[1]), before] };
        return told;
    }
}
