namespace Duzu;

/// <summary>What voice chat a player has, and what more of it costs.</summary>
public sealed class VoiceChatInfo
{
    public enum PurchaseType { NONE = 0, ADS = 1, COINS = 2, CASH = 3, MONEY = 4, FRAGMENTS = 5, SURVEY = 6, TOKKARA_PASS = 7 }

    /// <param name="PkgId">The package.</param>
    /// <param name="VoiceTime">What it brings, in words.</param>
    /// <param name="DiscountVoiceTime">What it brings without the discount, or empty.</param>
    /// <param name="PurchaseWith">How it's paid.</param>
    /// <param name="PurchaseAmount">Its prices.</param>
    /// <param name="StoreImage">Its picture, or empty.</param>
    public sealed record VoicePack(string PkgId, string VoiceTime, string DiscountVoiceTime, PurchaseType PurchaseWith, double[] PurchaseAmount, string StoreImage);

    public Dictionary<string, VoicePack> VoicePacks { get; } = [];
    /// <summary>Until when the time pass lasts: milliseconds since 1970.</summary>
    public long VoiceChatAvailableTime { get; private set; }
    public long RemainingTime { get; private set; }
    public long VoiceChatAdsGameAllowed { get; private set; }
    public long VoiceChatAdGameCreated { get; private set; }
    public long VoiceChatGame { get; private set; }

    public VoiceChatInfo() { }

    public VoiceChatInfo(JSONNode node)
    {
        if (!node.Has("topups")) return;
        foreach (var pack in node["topups"].IsArray ? node["topups"] : JSONNode.None)
        {
            var (id, grant, price) = (pack["pkg_id"].Text, pack["grantItems"], pack["purchaseInfo"]);
            if (id.Length > 0 && (grant.Has("voice_time") || grant.Has("voice_game")) && price["amount"].Count > 0 && Enum.TryParse<PurchaseType>(price["purchaseWith"].Text, true, out var with))
                VoicePacks[id] = new(id, pack["rewardText"].Text, pack["crossRewardText"].Text, with, [.. price["amount"].Select(amount => amount.Double)], pack["image"].Text);
        }
        if (node["balance"].Exists) updateBalance(node["balance"]);
    }

    public void updateBalance(JSONNode balance)
    {
        (VoiceChatAdsGameAllowed, VoiceChatAdGameCreated) = (balance["games_creation_allowed_by_ads"].Long, balance["game_created_by_ads"].Long);
        (VoiceChatGame, RemainingTime) = (balance["voice_game"].Long, balance["timeRemaining"].Long);
        VoiceChatAvailableTime = Utils.MillisecondsNow() + RemainingTime;
    }
}
