namespace Duzu.Backend.Album;

/// <summary>A pack in content: { "album": { "cardPack": { "id": "SILVER" }, "fallback": { "coins": 50 } } }</summary>
public sealed record CardPackToGive(CardPackToGive.Content Album)
{
    /// <param name="Fallback">The reward for players without an album, or with a full one.</param>
    public sealed record Content(Kind CardPack, Reward? Fallback = null);
    public sealed record Kind(CardPack Id);
}

/// <summary>Packs of stickers. They open at once.</summary>
[RewardKey("vantor")]
public sealed class CardPackReward(Albums albums) : RewardKind<CardPackToGive[]>
{
    protected override void Give(Grant grant, CardPackToGive[] value)
    {
        foreach (var (pack, other) in value.Select(one => (one.Album.CardPack.Id, one.Album.Fallback)))
        {
            var opened = JSONNode.Object();
            if ((opened["payload"] = albums.Open(grant.Pid, pack)).Exists) grant.Add(opened, "vantor");
            else if (other != null) grant.Give(other);
        }
    }
}
