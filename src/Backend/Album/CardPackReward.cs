using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Album;

/// <summary>{ "album": { "cardPack": { "id": "SILVER" }, "fallback": { "coins": 50 } } }</summary>
public sealed record CardPackToGive(CardPackToGive.Content Album)
{
    /// <param name="Fallback">For players without an album.</param>
    public sealed record Content(Kind CardPack, Reward? Fallback = null);
    public sealed record Kind(CardPack Id);
}

/// <summary>Packs of stickers. They open at once.</summary>
[RewardKey("vantor")]
public sealed class CardPackReward(Albums albums) : RewardKind<CardPackToGive[]>
{
    /// <summary>What clients know the album by.</summary>
    private const string Address = "MAC";

    internal static Reward Promise(CardPack pack) => Reward.Parse($$"""{ "vantor": [{ "album": { "cardPack": { "id": "{{pack}}" } } }] }""");

    protected override void Give(Grant grant, CardPackToGive[] value)
    {
        foreach (var (pack, other) in value.Select(one => (one.Album.CardPack.Id, one.Album.Fallback)))
            if (albums.Open(grant.Pid, pack) is { } opened) grant.Tell(JSONNode.Parse($$"""{ "payload": { "{{Address}}": { "{{opened.album.id}}": {{Records.Write(opened)}} } } }"""), "vantor");
            else if (other != null) grant.Give(other);
    }
}
