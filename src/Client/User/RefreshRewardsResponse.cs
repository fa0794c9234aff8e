/*
 * Turns the server's refreshed rewards into typed data for the steps of LoginSteps.RefreshRewards.
 * The keys_ table pairs each top-level key with a reader that fills the fields belonging to it,
 * and the nested records parse their own nodes. Both ways of deserialising run that same table,
 * and nothing is left to do on the main thread afterwards.
 */
namespace Duzu;

/// <summary>Reward definitions that changed since the login. It is read on a worker thread.</summary>
public sealed class RefreshRewardsResponse : IBackgroundDeserializable
{
    /// <summary>By event; premium rewards by event and milestone.</summary>
    [NonSerialized] public Dictionary<string, EventRewardData> EventReward = [];
    [NonSerialized] public Dictionary<string, Dictionary<string, EventRewardData>> PremiumEventReward = [];
    [NonSerialized] public JSONNode BundleData = JSONNode.None;
    [NonSerialized] public DailyChallengeRefreshData? dailyChallengeRefreshData;
    [NonSerialized] public string BundleConfigVersion = "";
    /// <summary>
    /// Null also when the server sends something other than an object.
    /// </summary>
    [NonSerialized] public MiniEventsRewardRefresh? miniEventsData;
    /// <summary>
    /// Null for an empty object too, so "{}" counts as no change and not as a set without spinners.
    /// </summary>
    [NonSerialized] public LuckySpinnerRefreshData? luckySpinnerRefreshData;

    /// <summary>
    /// The readers may run on a worker thread, so they should write only to the answer they are
    /// given. The bundle's version lies one level deeper, under a second "bundleConfig", while
    /// BundleData keeps the whole outer node.
    /// </summary>
    private static readonly KeyReaders<RefreshRewardsResponse> keys_ = new()
    {
        { "quest", (r, n) =>
            {
                r.EventReward = EventRewardData.Map(n["newQuestRewards"]);
                r.PremiumEventReward = EventRewardData.PremiumMap(n["premiumRewards"]);
            } },
        { "dailyChallengeData", (r, n) => r.dailyChallengeRefreshData = DailyChallengeRefreshData.Deserialize(n) },
        { "miniEventsData", (r, n) => r.miniEventsData = n.IsObject ? MiniEventsRewardRefresh.Deserialize(n) : null },
        { "luckySpinner", (r, n) => r.luckySpinnerRefreshData = n.IsObject && n.Count > 0 ? LuckySpinnerRefreshData.Deserialize(n) : null },
        { "bundleConfig", (r, n) => (r.BundleConfigVersion, r.BundleData) = (n["bundleConfig"]["bundleConfigVersion"].Text, n) },
    };

    public void DeserializeOnBackgroundThread(JSONNode node) => keys_.Read(this, node);
    public void ApplyMainThreadSideEffects() { }
    public void Deserialize(JSONNode node) => DeserializeOnBackgroundThread(node);

    public sealed record MiniEventRewardRefreshData(string rewardId);

    public sealed record MiniEventsRewardRefresh(MiniEventRewardRefreshData[] Rewards, MiniEventRewardRefreshData? FinalReward)
    {
        public static MiniEventsRewardRefresh Deserialize(JSONNode node)
        {
            static MiniEventRewardRefreshData Reward(JSONNode reward) => new(reward["rewardId"].Text);
            // Without an array of rewards the list is empty, but a missing final reward is null,
            // so the two need different checks.
            return new(node["rewards"].IsArray ? [.. node["rewards"].Select(Reward)] : [], node["finalReward"].Exists ? Reward(node["finalReward"]) : null);
        }
    }

    /// <summary>The rewards of each spinner: brackets, each a map from reward to what it comes to.</summary>
    public sealed record LuckySpinnerRefreshData(Dictionary<string, Dictionary<string, JSONNode>[]> spinners)
    {
        public static LuckySpinnerRefreshData Deserialize(JSONNode node) => new(Maps.Of(node, DeserializeBrackets));

        /// <summary>
        /// Keeps the brackets in the server's order and unwraps each reward: [{"a":
        /// {"resolvedReward": 5}}] gives one bracket in which "a" leads to 5. Anything but an array
        /// gives no brackets.
        /// </summary>
        public static Dictionary<string, JSONNode>[] DeserializeBrackets(JSONNode node) =>
            node.IsArray ? [.. node.Select(bracket => Maps.Of(bracket, reward => reward["resolvedReward"]))] : [];
    }
}
