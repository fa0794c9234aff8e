namespace Duzu.Backend.CollectionEvent;

/// <summary>Gives tokens of the event that runs: { "collectionTokens": 5 }.</summary>
[RewardKey("collectionTokens")]
public sealed class CollectionTokensReward(CollectionEvents events) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint tokens)
    {
        if (events.Add(grant.Pid, (int)tokens) > 0) grant.Count(tokens, "collectionTokens");
        // The event can end before somebody collects what they were promised.
        else grant.Give(Reward.Of(coins: CollectionEvents.CoinsForOne * tokens));
    }
}
