using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Offers;

public sealed class LadderState : PlayerState
{
    public sealed class Climb
    {
        /// <summary>Which time of the ladder it was: another one begins at its foot.</summary>
        public int time;
        public int tier;
        /// <summary>Watched for the next one.</summary>
        public int clips;
    }

    public Dictionary<string, Climb> climbs = [];
}

/// <summary>Rewards that are taken one after the other. Who has paid for a step gets it, wherever they stand by then.</summary>
public sealed class LadderFeature(PlayerStates states, PlayerStore players, Grants grants, Items items, IMoneyPrices prices, ContentFiles content) : Feature
{
    /// <param name="Price">In dollars; 0 when it's free.</param>
    /// <param name="Clips">To be watched before it's free.</param>
    /// <param name="Rewards">Each with what takes its place for whoever has it already.</param>
    private sealed record Tier(Reward[][] Rewards, double Price = 0, int Clips = 0);

    /// <summary>What a ladder holds at one of its times.</summary>
    /// <param name="Theme">Its folder in Themes: a scene, what its rails are made of, and its name.</param>
    private sealed record Edition(Tier[] Tiers, string Theme = "", int ThemeVersion = 1);

    /// <param name="Editions">Each time has the next one.</param>
    /// <param name="NewForDays">For newcomers in place of a time for all: so long after their first login.</param>
    private sealed record Ladder(string Title, Edition[] Editions, Recurring When = default, int NewForDays = 0) : IJsonOnDeserialized
    {
        public Edition At(int time) => Editions[time % Editions.Length];

        /// <summary>Null when the player isn't offered it.</summary>
        public (int Time, TimeSpan Left)? For(Player player)
        {
            var now = ServerTime.Now;
            if (NewForDays == 0) return When.At(now);
            return DateTimeOffset.FromUnixTimeMilliseconds(player.CreatedAt).AddDays(NewForDays) - now is { Ticks: > 0 } left ? (0, left) : null;
        }

        public void OnDeserialized()
        {
            if (When.Hours <= 0 && NewForDays <= 0) throw new JsonException("A ladder has its time");
            if (Editions.Length == 0 || Editions.Any(edition => edition.Tiers.Length == 0 || edition.Tiers.Any(tier => tier.Rewards.Length == 0 || tier.Price < 0 || tier.Clips < 0 || tier.Price > 0 && tier.Clips > 0))) throw new JsonException("Every step of a ladder brings something");
            if (Editions.Any(edition => edition.Tiers[0].Price > 0)) throw new JsonException("The first step is free");
        }
    }

    private const string Themes = "laddersale";

    private readonly Content<Dictionary<string, Ladder>> ladders_ = content.Open<Dictionary<string, Ladder>>("ladders");

    public override void Map(Routes routes)
    {
        routes.MapBundles(Themes);
        routes.Read("/ladders", call => Tell(call.Pid));
        routes.Change("/ladders/collect", Collect);
        routes.Change("/ladders/clip", call =>
        {
            var (state, climb, _, next) = Next(call);
            if (climb.clips < next.Clips) climb.clips++;
            states.Save(state);
            return Tell(call.Pid);
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["ladders"] = Records.ToNode(Tell(call.Pid));

    /// <summary>The step that a player means, which must be their next one, and not for sale.</summary>
    private (LadderState State, LadderState.Climb Climb, string Ladder, Tier Next) Next(ApiCall call)
    {
        var wanted = call.Read<CollectTier>();
        var state = states.Read<LadderState>(call.Pid);
        if (!ladders_.Always.TryGetValue(wanted.ladder, out var ladder) || ladder.For(call.Player) is not { } on) throw new ApiException(ReturnCode.Error, "LADDER_IS_OVER");
        var climb = At(state, wanted.ladder, on.Time);
        if (climb.tier != wanted.tierId || ladder.At(on.Time).Tiers.ElementAtOrDefault(climb.tier) is not { Price: 0 } next) throw new ApiException(ReturnCode.Error, "LADDER_HAS_MOVED");
        return (state, climb, wanted.ladder, next);
    }

    private LadderSales Collect(ApiCall call)
    {
        var (state, climb, ladder, next) = Next(call);
        if (climb.clips < next.Clips) throw new ApiException(ReturnCode.Error, "AD_NOTE");
        (climb.tier, climb.clips) = (climb.tier + 1, 0);
        states.Save(state);
        grants.Give(call, ladder, Contents(call.Pid, next));
        return Tell(call.Pid);
    }

    /// <summary>Packs are called "LADDER.TIME.TIER".</summary>
    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        if (order.Pack.Split('.') is not [var name, var time, var number] || !ladders_.Always.TryGetValue(name, out var ladder)) return null;
        if (!int.TryParse(time, NumberStyles.None, CultureInfo.InvariantCulture, out var when) || !int.TryParse(number, CultureInfo.InvariantCulture, out var tier) || ladder.At(when).Tiers.ElementAtOrDefault(tier) is not { Price: > 0 } sold) return null;
        var state = states.Read<LadderState>(order.Pid);
        if (At(state, name, when) is { } climb && climb.time == when && climb.tier == tier)
        {
            climb.tier++;
            states.Save(state);
        }
        return Contents(order.Pid, sold);
    }

    private Reward[] Contents(string pid, Tier tier)
    {
        var has = items.Having(pid);
        return [.. tier.Rewards.Select(item => item.For(has))];
    }

    /// <summary>Where the player stands; what they climbed at an earlier time is over.</summary>
    private static LadderState.Climb At(LadderState state, string ladder, int time)
    {
        if (!state.climbs.TryGetValue(ladder, out var climb) || climb.time < time) state.climbs[ladder] = climb = new() { time = time };
        return climb;
    }

    private LadderSales Tell(string pid)
    {
        var (player, state, sales) = (players.Find(pid)!, states.Read<LadderState>(pid), new LadderSales());
        foreach (var (name, ladder) in ladders_.Always)
        {
            if (ladder.For(player) is not { } on) continue;
            var (climb, edition) = (At(state, name, on.Time), ladder.At(on.Time));
            sales.ladders.Add(new()
            {
                id = name, title = ladder.Title, progressPointer = climb.tier, tierAdProgress = climb.clips, timeLeft = (long)on.Left.TotalMilliseconds, theme = edition.Theme, themeVersion = edition.ThemeVersion,
                tiers = [.. edition.Tiers.Select((tier, i) =>
                {
                    // What was taken is theirs, and shown all the same.
                    var rewards = i < climb.tier ? [.. tier.Rewards.Select(item => item[0])] : Contents(pid, tier);
                    return new TierReward { rewards = [.. rewards.Select(reward => reward.ToNode())], price = tier.Price, worth = rewards.Sum(prices.Worth), clips = tier.Clips, packId = tier.Price > 0 ? $"{name}.{on.Time}.{i}" : "" };
                })],
            });
        }
        return sales;
    }
}
