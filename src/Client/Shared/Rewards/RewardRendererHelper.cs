using Duzu.Art;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>How one reward is shown.</summary>
/// <param name="Art">Its picture.</param>
/// <param name="Text">How much or how many of it; empty for a single thing, which has a name.</param>
/// <param name="Token">Of its name.</param>
/// <param name="Mark">A small picture in the corner: what is lent, or only a piece.</param>
public readonly record struct RenderValues(string Art, string Text, string Token, string Rarity, string Mark = "")
{
    /// <summary>On a small card the picture says what it is: of "Power-up box x3" that leaves "x3".</summary>
    public string Number =>
        LanguageManager.Instance.GetText(Token) is var name && Text.StartsWith(name, StringComparison.Ordinal) ? Text[name.Length..].Trim() : Text;
}

/// <summary>The pictures and names of all rewards, whoever promises or grants them.</summary>
public static class RewardRendererHelper
{
    public static RenderValues GetRenderValues(TokkaraPassReward reward)
    {
        var (kind, id) = ($"{reward.type}", reward.GetId());
        var many = $"x{Utils.GetLocaleNumber(Math.Max(1, reward.quantity))}";
        // Pieces of a certain thing show that thing.
        if (reward is { type: RewardType.fragments, assetId: { } whole } && whole.Split('_') is [var ofKind, var ofId])
            return Item(ofKind, ofId) with { Text = $"+{reward.quantity}", Mark = Pictures.Find("fragment", reward.fragmentName)! };
        // Things that have no window of their own say what they are.
        string Counted(string token) => reward.quantity > 1 ? $"{LanguageManager.Instance.GetText(token)} {many}" : "";
        return reward.type switch
        {
            RewardType.coins or RewardType.cash or RewardType.xp => new(GetSpriteWithId(kind), Utils.GetLocaleNumber(reward.point), "", "COMMON"),
            RewardType.dice or RewardType.frame or RewardType.board or RewardType.pawn or RewardType.trail or RewardType.emoji or RewardType.emojiPack =>
                reward.rentedAsset is { } rented && Item(kind, id) is var lent
                    ? lent with
                    {
                        Text = $"{LanguageManager.Instance.GetText(lent.Token)} {Utils.FormatDurationDaysHoursMinutes(rented.rentDur / 1000)}".Trim(),
                        Mark = "Art/hourglass",
                    }
                    : Item(kind, id) with { Text = reward.quantity > 1 ? many : "" },
            RewardType.fragments => new(Pictures.Find("fragment", id)!, many, "", id),
            RewardType.chest => new(Pictures.Find("chest", id)!, many, $"CHEST_{id}_TEXT_TOKEN", "COMMON"),
            RewardType.FIFTH_CHEST_SLOT or RewardType.CHEST_QUEUE => new(GetSpriteWithId(kind), "+1", kind + "_PERK", "EPIC"),
            RewardType.GOLDPASS_DISCOUNT => new(GetSpriteWithId(kind), $"−{reward.quantity}%", kind + "_PERK", "RARE"),
            RewardType.FREE_POWERUP => new(GetSpriteWithId(kind), $"+{reward.freePowerupDailyLimit}", kind + "_PERK", "EPIC"),
            RewardType.NO_ADS => new("Art/no-ads", reward.duration < 0 ? "" : Utils.FormatOneTime(3600 * reward.duration), kind + "_PERK", "RARE"),
            RewardType.counted when CountedReward.Find(reward.assetId) is { } counted => new(counted.Face?.Invoke() ?? counted.Art,
                !counted.IsThing ? counted.Sign + Utils.GetLocaleNumber(reward.point)
                : reward.point > 1 ? $"{LanguageManager.Instance.GetText(counted.Name)} x{Utils.GetLocaleNumber(reward.point)}" : "",
                counted.Name, counted.Rarity),
            RewardType.questMilestone => new("Art/quest-scroll", "", "QUEST_STAGE", "RARE"),
            RewardType.CE_POINTS_MODIFIER => new("Art/collection-double", Utils.FormatOneTime(3600 * reward.duration), kind + "_PERK", "RARE"),
            RewardType.xp_booster => new(GetSpriteWithId(kind), Counted("XP_BOOSTER"), "XP_BOOSTER", "RARE"),
            RewardType.recover_coins_booster => new(GetSpriteWithId(kind), Counted("COIN_BOOSTER"), "COIN_BOOSTER", "RARE"),
            RewardType.power_up_booster => new(GetSpriteWithId(kind), Counted("POWER_UP_BOOSTER"), "POWER_UP_BOOSTER", "RARE"),
            RewardType.league_point_booster => new(GetSpriteWithId(kind), Counted("LEAGUE_BOOSTER"), "LEAGUE_BOOSTER", "RARE"),
            RewardType.albumCardPack => new(Pictures.Find("card-pack", id)!, id.Length > 0 ? Counted(CardPackToken(id)) : many,
                id.Length > 0 ? CardPackToken(id) : "", id switch { "GOLD" => "EPIC", "SILVER" => "RARE", _ => "COMMON" }),
            RewardType.voice_pack => new(GetSpriteWithId(kind),
                $"{LanguageManager.Instance.GetText("VOICE_CHAT")} {Utils.FormatHours(reward.duration)}", "VOICE_CHAT", "COMMON"),
            _ => new(GetSpriteWithId(kind), many, "", "COMMON"),
        };
    }

    /// <summary>Its picture, and how much or what it is.</summary>
    public static void Apply(RenderValues values, Picture image, Label text)
    {
        image.Art = values.Art;
        if (values.Text.Length > 0 || values.Token.Length == 0) text.UpdateTextAndRefresh(values.Text);
        else text.UpdateTokenAndRefresh(values.Token);
    }

    /// <summary>What nobody has told the name of has the picture of its kind, and is a surprise.</summary>
    private static RenderValues Item(string kind, string id) =>
        InventoryController.Instance.GetAssetInfo(kind, id) is { } item
            ? new(Pictures.Named(item.Picture) ?? GetSpriteWithId(kind), "", item.Title, item.purchaseInfo.Rarity)
            : new(GetSpriteWithId(kind), "", "EXCITING_SURPRISE", "COMMON");

    /// <summary>The name of a pack of stickers; servers may have other kinds.</summary>
    internal static string CardPackToken(string id) => TWLanguageManager.Instance.ContainsToken($"{id}_CARD_PACK") ? $"{id}_CARD_PACK" : "CARD_TEXT_TOKEN";

    private static string GetSpriteWithId(string kind) => Pictures.Find("reward", kind) ?? "Art/gift";
}
