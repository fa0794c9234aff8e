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
            var model = Records.Read<UserModel>(text);
            return model.Pid.Length > 0 ? model : null;
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Makes a new model somebody who has never been online.</summary>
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

    /// <summary>The player as if the server had answered, for a login without it.</summary>
    public UserGetResponseData GenerateFakeUserResponse()
    {
        var user = new UserGetResponseData();
        user.FillData(this);
        user.country = country_;
        user.ruleUI.TryAdd(RuleType.RUSH, new() { lvl = OfflineRushLevel, state = RuleUIState.LIVE });
        return user;
    }
}
