using System.Text.Json;

namespace Duzu;

/// <summary>What the device remembers of the player, so that the game starts without the server.</summary>
public sealed partial class UserModel
{
    private const long FirstOfflineCoins = 1500;
    private const int OfflineRushLevel = 3;

    public string ToJson() => Records.Write(this);
    public void Flush() => DuzuCache.SaveUserModel(ToJson());

    /// <summary>The model of a stored text; null when it holds none that could be read.</summary>
    public static UserModel? FromJson(string text)
    {
        try
        {
            var stored = JSONNode.Parse(text);
            var model = Records.Read<UserModel>(stored);
            // Balances were once stored as they are.
            if (stored["userData_"]["currency"] is var balances && !balances.Has("_keys"))
                foreach (var (currency, amount) in balances.Entries) model.userData_.currency[currency] = amount.Long;
            return model.Pid.Length > 0 ? model : null;
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Fills a new model for somebody who has never been online.</summary>
    public void SetOfflineData(string pid, string name)
    {
        userData_.pid = pid;
        userData_.name = name;
        Coins = FirstOfflineCoins;
    }

    /// <summary>Takes over what an earlier generation of the client left on the device.</summary>
    public void BuildUserModelFromCocosCache()
    {
        var cache = DuzuCacheReaderWriter.Instance;
        (userData_.pid, userData_.snid, userData_.snuid) = (DuzuCache.Pid, DuzuCache.Snid, DuzuCache.Snuid);
        Coins = cache.GetLong("tw:t:chips_str", 0);
        Xp = cache.GetIntFromCache("tw:t:xp", 0);
        userData_.name = cache.GetStringFromCache("tw:t:offline_user_first_name", "");
        if (Name.Length == 0) userData_.name = cache.GetStringFromCache("tw:t:user_configuration_firstName", "");
        // Until the server tells their name, nobody stands there without one.
        if (Name.Length == 0) userData_.name = Utils.GenerateOfflineRandomName();
    }

    /// <summary>The player as if the server had answered, for a login without it. Bets, which this leaves out, stay as they are.</summary>
    public UserGetResponseData GenerateFakeUserResponse() => new()
    {
        pid = Pid, sn_avatar_name = Name, snid = Snid, snuid = Snuid, sn_avatar_id = SnAvatarId, code_verifier = userData_.code_verifier,
        countryCode = userData_.countryCode,
        // Those who have none yet may have a token from before.
        access_token = accessToken.Length > 0 ? accessToken : DuzuCache.AccessToken,
        country = country_, locale = (int)DuzuCache.Language, level = userData_.level, ratingGivenStatus = userData_.ratingGivenStatus,
        chips_free = Coins, gems = Cash, xp = Xp, profileMeta = ProfileMeta,
        games_played = userData_.games_played, games_won = (int)Math.Min(GamesWon, int.MaxValue), totalEarnings = TotalEarning, pawnsCaptured = PawnCaptured,
        gameWinsPerMode = new() { [GameType.TYPE_1v1] = 0, [GameType.TYPE_2v2] = 0, [GameType.TYPE_4p] = 0, [GameType.TYPE_PRIVATE] = 0 },
        experiments = { ["aa"] = 1 }, ruleUI = { [RuleType.RUSH] = new() { lvl = OfflineRushLevel, state = RuleUIState.LIVE } },
        chest_name = userData_.chest_name, lucky_code = userData_.lucky_code, promo_code = PromoCode,
        downloadManagerLimit = downloadManagerLimit, maxBetThreshold = 75000,
    };
}
