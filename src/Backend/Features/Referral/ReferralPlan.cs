using System.Text.Json;
using System.Text.Json.Serialization;
using Vantor;

namespace Duzu.Backend.Referral;

/// <summary>The deeds for which players who were brought by a friend have tasks.</summary>
public enum ReferralDeed { Play, Win, Capture, Home, Invite, Buy }

/// <param name="Most">The number of friends who bring the player something.</param>
/// <param name="Grandma">The tasks of the made-up friend: they are done from the start.</param>
public sealed record ReferralPlan(DateTimeOffset Begins, int Most, ReferralPlan.Milestone[] Milestones, Dictionary<string, ReferralPlan.Task> Tasks,
    Dictionary<string, ReferralPlan.Task> Grandma, Dictionary<string, ReferralPlan.Good> Store) : IJsonOnDeserialized
{
    public sealed record Milestone(int Target, Reward Reward);

    /// <param name="Own">The reward for whoever does the task.</param>
    /// <param name="Other">The reward for whoever has brought that player.</param>
    public sealed record Task([property: JsonConverter(typeof(JsonStringEnumConverter<ReferralDeed>))] ReferralDeed Deed, int Count, Reward Own, Reward Other)
    {
        public EventConfig Describe()
        {
            var config = EventConfig.Of(Count, Flatten(Own));
            config.AllRewards["1"]["other"] = Flatten(Other);
            config.ClientMeta = new()
            {
                TITLE_TOKEN = $"REFERRAL_TASK_{Deed}".ToUpperInvariant(), Count = $"{Count}",
                CTA = Deed switch { ReferralDeed.Invite => "invite", ReferralDeed.Buy => "purchase", _ => "play" },
            };
            return config;
        }
    }

    /// <param name="Instead">What the same price would bring without the offer.</param>
    /// <param name="Great">How the whole programme tells of it, when it's a great prize; otherwise null.</param>
    public sealed record Good(Dictionary<string, int> Price, Reward Reward, Reward? Instead = null, Great? Great = null)
    {
        [JsonIgnore]
        public EconomyOrbs Cost { get; } = new()
        {
            BlueOrbs = Price.GetValueOrDefault(VANTOR_ECONOMY.BLUE_ORBS), GoldOrbs = Price.GetValueOrDefault(VANTOR_ECONOMY.GOLD_ORBS),
        };

        /// <summary>The thing in it that can be owned; null for goods that players can buy again and again.</summary>
        [JsonIgnore]
        public Item? Thing { get; } = Reward.ToMap().Select(part => Catalogue.Shipped.Find(part.Key, part.Value))
            .FirstOrDefault(item => item != null);

        public StoreItemConfig Describe()
        {
            var item = new StoreItemConfig
            {
                Meta = { Grant = { RewardId = 1 }, Cost = { BlueOrbs = Cost.BlueOrbs, GoldOrbs = Cost.GoldOrbs } }, AllRewards = JSONNode.Object(),
                Look = Great == null ? null : new() { IsPremium = true, PremiumRewardToken = Great.Picture, RewardTextName = Great.Name },
            };
            item.AllRewards["1"] = Flatten(Instead ?? Reward);
            if (Instead == null) return item;
            item.Meta.Grant.Offer = new() { RewardId = 2 };
            item.AllRewards["2"] = Flatten(Reward);
            return item;
        }
    }

    /// <param name="Name">The name of a text.</param>
    public sealed record Great(string Picture, string Name);

    void IJsonOnDeserialized.OnDeserialized()
    {
        if (Milestones.Length == 0 || !Milestones.Select(step => step.Target).SequenceEqual(Milestones.Select(step => step.Target).Distinct().Order()))
            throw new JsonException("Each milestone takes more friends than the one before");
        if (Tasks.Values.Concat(Grandma.Values).SelectMany(task => new[] { task.Own, task.Other }).Concat(Store.Values.Select(good => good.Reward))
            .Any(reward => reward.Parts.Count != 1))
            throw new JsonException("Tasks and goods bring one thing each");
        if (Store.Values.Any(good => good.Cost.Amount <= 0 || good.Price.Count != 1)) throw new JsonException("Prices are in blue or in golden orbs");
    }

    /// <summary>A reward as one thing, with its kind beside it: { "type": "cash", "rewardId": "cash", "quantity": 5 }.</summary>
    public static JSONNode Flatten(Reward reward)
    {
        var ((kind, value), flat) = (reward.ToMap().First(), JSONNode.Object());
        if (kind == "gems") kind = "cash";
        if (kind == "chest") (flat["type"], flat["rewardId"]) = ("chests", value);
        else if (Catalogue.Shipped.Find(kind, value) != null) (flat["type"], flat["rewardId"], flat["assetId"]) = ("asset", kind, value);
        // For a loan, and for several boosters, the amount is a text.
        else (flat["type"], flat["rewardId"], flat["quantity"]) = (kind, kind, JSONNode.ParseOrNone(value) is { Exists: true } amount ? amount : value);
        return flat;
    }
}
