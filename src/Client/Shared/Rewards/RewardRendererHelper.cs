using Duzu.Art;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>How one reward is shown.</summary>
/// <param name="Art">Its picture.</param>
/// <param name="Text">How much or how many of it; empty for a single thing, which has a name.</param>
/// <param name="Token">The token of its name.</param>
/// <param name="Mark">A small picture in the corner, for things that are lent and for pieces; empty for none.</param>
/// <param name="Kind">The token of a thing's kind, such as "Pawn", which stands above its name; empty for all else.</param>
public readonly record struct RenderValues(string Art, string Text, string Token, string Rarity, string Mark = "", string Kind = "")
{
    /// <summary>The text without the reward's name, for small cards: of "Power-up box x3" that is "x3".</summary>
    public string Number =>
        Token.Length > 0 && LanguageManager.Instance.GetText(Token) is var name && Text.StartsWith(name, StringComparison.Ordinal)
            ? Text[name.Length..].Trim() : Text;
}

/// <summary>The pictures and names of all rewards, whoever promises or grants them.</summary>
public static class RewardRendererHelper
{
    public static RenderValues GetRenderValues(TokkaraPassReward reward) => reward.type switch
    {
        RewardType.coins or RewardType.cash or RewardType.xp => new(ArtOf(reward), Utils.GetLocaleNumber(reward.point), "", "COMMON"),
        RewardType.dice or RewardType.frame or RewardType.board or RewardType.pawn or RewardType.trail or RewardType.emoji or RewardType.emojiPack =>
            reward.rentedAsset is { } rented ? Lent(reward, rented.rentDur / 1000)
                : Item($"{reward.type}", reward.GetId()) with { Text = reward.quantity > 1 ? Many(reward) : "" },
        RewardType.fragments => Pieces(reward),
        RewardType.chest => new(Pictures.Find("chest", reward.GetId())!, Many(reward), $"CHEST_{reward.GetId()}_TEXT_TOKEN", "COMMON"),
        RewardType.albumCardPack => Stickers(reward),
        _ when BoosterKind.Of(reward.type) is { } kind => Booster(reward, kind.Type),
        RewardType.voice_pack => new(ArtOf(reward), Named("VOICE_CHAT", Hours(reward)), "VOICE_CHAT", "COMMON"),
        RewardType.questMilestone => new("Art/quest-scroll", "", "QUEST_STAGE", "RARE"),
        RewardType.FIFTH_CHEST_SLOT or RewardType.CHEST_QUEUE => Perk(reward, "+1", "EPIC"),
        RewardType.FREE_POWERUP => Perk(reward, $"+{reward.freePowerupDailyLimit}", "EPIC"),
        RewardType.GOLDPASS_DISCOUNT => Perk(reward, $"−{reward.quantity}%", "RARE"),
        RewardType.NO_ADS => Perk(reward, reward.duration < 0 ? "" : Hours(reward), "RARE") with { Art = "Art/no-ads" },
        RewardType.CE_POINTS_MODIFIER => Perk(reward, reward is { duration: 0, cePointsModifierMeta: { } modifier }
            ? Utils.GetRewardStringForPointsModifier(modifier) : Hours(reward), "RARE") is var doubled && CountedReward.Find("collectionTokens")?.Face?.Invoke()
            is { } token and not "Art/collection-moonflower"
                ? doubled with { Art = token, Mark = "Art/times-two" }
                : doubled with { Art = "Art/collection-double" },
        RewardType.counted when CountedReward.Find(reward.assetId) is { } kind => Counted(kind, reward.point),
        _ => new(ArtOf(reward), Many(reward), "", "COMMON"),
    };

    private static string Many(TokkaraPassReward reward) => $"x{Utils.GetLocaleNumber(Math.Max(1, reward.quantity))}";

    /// <summary>How long a reward lasts: "12h", "10d".</summary>
    internal static string Hours(TokkaraPassReward reward) => LobbyCard.TimeText(3600L * reward.duration);

    /// <summary>Puts a name before a text: "Voice chat 12h".</summary>
    private static string Named(string token, string text) => $"{LanguageManager.Instance.GetText(token)} {text}";

    private static RenderValues Lent(TokkaraPassReward reward, long seconds)
    {
        var thing = Item($"{reward.type}", reward.GetId());
        return thing with { Text = Named(thing.Token, Utils.FormatDurationDaysHoursMinutes(seconds)).Trim(), Mark = "Art/hourglass" };
    }

    /// <summary>How pieces are shown: by their thing, when it's certain which that is.</summary>
    private static RenderValues Pieces(TokkaraPassReward reward) =>
        reward.assetId?.Split('_') is [var kind, var id]
            ? Item(kind, id) with { Text = $"+{reward.quantity}", Mark = Pictures.Find("fragment", reward.fragmentName)!, Kind = "FRAGMENTS_TITLE" }
            : new(Pictures.Find("fragment", reward.GetId())!, Many(reward), "", reward.GetId());

    private static RenderValues Stickers(TokkaraPassReward reward)
    {
        var (id, token) = (reward.GetId(), CardPackToken(reward.GetId()));
        var art = Pictures.Find("card-pack", id)!;
        return id.Length == 0 ? new(art, Many(reward), "", "COMMON")
            : new(art, reward.quantity > 1 ? Named(token, Many(reward)) : "", token, id switch { "GOLD" => "EPIC", "SILVER" => "RARE", _ => "COMMON" });
    }

    private static RenderValues Booster(TokkaraPassReward reward, BoosterType type)
    {
        var token = BoosterController.GetBoosterAssetInfoByType(type).Name;
        return new(BoosterController.PictureOf(type), reward.quantity > 1 ? Named(token, Many(reward)) : "", token, "RARE");
    }

    /// <summary>How a privilege is shown.</summary>
    private static RenderValues Perk(TokkaraPassReward reward, string text, string rarity) => new(ArtOf(reward), text, $"{reward.type}_PERK", rarity);

    private static RenderValues Counted(CountedReward kind, int count)
    {
        var number = Utils.GetLocaleNumber(count);
        var text = !kind.IsThing ? kind.Sign + number : count > 1 ? Named(kind.Name, "x" + number) : "";
        return new(kind.Face?.Invoke() ?? kind.Art, text, kind.Name, kind.Rarity);
    }

    /// <summary>Shows a reward's picture, and how much or what it is.</summary>
    public static void Apply(RenderValues values, Picture image, Label text)
    {
        image.Art = values.Art;
        if (values.Text.Length > 0 || values.Token.Length == 0) text.UpdateTextAndRefresh(values.Text);
        else text.UpdateTokenAndRefresh(values.Token);
    }

    /// <summary>Shows the kind of a thing in a label of its own, which is hidden for all else.</summary>
    public static void ShowKind(RenderValues values, Label? text)
    {
        text?.Object.SetActive(values.Kind.Length > 0);
        if (values.Kind.Length > 0) text?.UpdateTokenAndRefresh(values.Kind);
    }

    /// <summary>How a thing is shown. One that this version of the game doesn't know is a surprise, with the picture of its kind.</summary>
    private static RenderValues Item(string kind, string id) =>
        InventoryController.Instance.GetAssetInfo(kind, id) is { } item
            ? new(Pictures.Named(item.Picture) ?? GetSpriteWithId(kind), "", item.Title, item.purchaseInfo.Rarity, Kind: $"THING_{kind}")
            : new(GetSpriteWithId(kind), "", "EXCITING_SURPRISE", "COMMON");

    /// <summary>The name of a pack of stickers; servers may have other kinds.</summary>
    internal static string CardPackToken(string id) => TWLanguageManager.Instance.ContainsToken($"{id}_CARD_PACK") ? $"{id}_CARD_PACK" : "CARD_TEXT_TOKEN";

    private static string ArtOf(TokkaraPassReward reward) => GetSpriteWithId($"{reward.type}");
    private static string GetSpriteWithId(string kind) => Pictures.Find("reward", kind) ?? "Art/gift";
}
