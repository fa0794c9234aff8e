namespace Duzu;

/// <summary>The steps of the player's own record, and of what every player has, in their places among those of the features.</summary>
public static partial class LoginSteps
{
    public static readonly bool Online = UserGet.Add(UserGetStep.OnlineLogin, answer => UserController.Instance.OnOnlineLoginComplete(answer.OfflineUser));
    public static readonly bool Experiments = UserGet.Add(UserGetStep.CachedExperiments, answer =>
    {
        if (!answer.OfflineUser) UserController.Instance.UpdateCachedExperimentValues();
    });
    public static readonly bool AdRevenue = UserGet.Add(UserGetStep.AdRevenue, answer => Utils.SaveAdWatchRevenueMetaToCache(answer.user.adRevenueMeta));
    public static readonly bool Documents = UserGet.Add(UserGetStep.ConfigurationController, answer =>
    {
        ConfigurationController.Instance.OnUserGet(answer.user);
        TW.StatsController.CountV2("debug", 1, "lucky_spinner", "free_spinner", "userserverResponse", answer.user.LuckySpinnerConfigVersion, answer.user.LuckySpinnerConfig.Exists.ToString());
        ConfigurationController.Instance.FetchIAPPack(answer.user.gameIapPackages, UserModel.GameIap);
    });
    public static readonly bool Rooms = UserGet.Add(UserGetStep.Rooms, answer => UserController.Instance.TakeRooms(answer));

    public static readonly bool Statistics = OnlineLogin.Add(OnlineLoginStep.StatsController, player => TW.StatsController.GetInstance()?.setPid(player.Pid));
    public static readonly bool Language = OnlineLogin.Add(OnlineLoginStep.LanguageManager, ChangeLanguage);
    public static readonly bool Credentials = OnlineLogin.Add(OnlineLoginStep.ApplicationController, player => ApplicationController.Instance.UpdateUserCredentials(player.Pid, player.Snid, player.Snuid));
    public static readonly bool Return = OnlineLogin.Add(OnlineLoginStep.DayStatistic, CountReturn);

    public static readonly bool QuestDocument = Receipt.Add(ReceiptStep.QuestConfiguration, receipt => ConfigurationController.Instance.SaveConfigurationFile(
        DuzuCache.QuestConfigVersion, receipt.QuestConfigVersion, receipt.QuestConfig, "EventsConfiguration", version => DuzuCache.QuestConfigVersion = version));
    public static readonly bool Balances = Receipt.Add(ReceiptStep.Balances, receipt => UserController.Instance.TakeBalances(receipt));

    private static void ChangeLanguage(UserModel player)
    {
        // The player has chosen another one since the server was asked.
        if (UserController.LanguageSent is { } sent && sent != DuzuCache.Language) return;
        var language = (Languages)player.Locale;
        if (language != Languages.NONE && Enum.IsDefined(language) && language != DuzuCache.Language) LanguageManager.Instance.ChangeLanguage(language);
    }

    private const int CountedDays = 7;

    /// <summary>Once a day in the first week: the player has come back.</summary>
    private static void CountReturn(UserModel player)
    {
        var day = player.DaysSinceAccountCreated + 1;
        var today = Utils.ConvertToUnixTimestamp(Clock.UtcNow.Date);
        if (player.LastLoginTimestamp != 0 && player.LastLoginTimestamp < today && day <= CountedDays) TWLogger.LogAnalyticsEvent($"d{day}", "userId", player.Pid);
    }
}
