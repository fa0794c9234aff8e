namespace Duzu;

/// <summary>Signing in: the request, and what its answer changes.</summary>
public sealed partial class UserController
{
    /// <summary>Asks the server for the player's record. The callback handles the answer; only then does the rest of the login follow.</summary>
    public void StartUserGet(Func<ResponsePayload<UserGetResponse>, Task> callback)
    {
        DuzuDZeroStatsController.LogEvent("visit", "user_init", "", DZeroStatEvent.UserLoadInit);
        UserOnlineLoginComplete = false;
        userFetchInProgress_ = true;
        var path = DuzuCache.Pid is { Length: > 0 } pid ? $"/user/{Uri.EscapeDataString(pid)}/get_v2" : "/user/new_v2";
        var form = UserGetForm();
        NetworkController.Instance.PostRequestAsync<UserGetResponse>(Api(path), form, answer =>
        {
            // Who has signed out meanwhile must not be signed in again. After a reload the next login asks for itself.
            if (IsCurrent) Log.Watch(OnUserGetAnswer(answer, form.ContainsKey(ConversionData), callback));
        });
    }

    private async Task OnUserGetAnswer(ResponsePayload<UserGetResponse> answer, bool toldConversion, Func<ResponsePayload<UserGetResponse>, Task> callback)
    {
        // An answer without a player is none: the login tries again, and the wallet stays as it was.
        if (answer is { Success: true, Payload: { isDeleted: false, user.pid: "" } })
            (answer.Success, answer.ErrorCode) = (false, NetworkController.RETURN_CODE_BAD_RESPONSE);
        // Without their token a guest would be lost for good.
        if (answer.Payload?.user is { access_token: "" } user && user.pid == DuzuCache.Pid) user.access_token = DuzuCache.AccessToken;
        // The request is gone once its callback has returned.
        var status = answer.ResponseCode;
        try { await callback(answer); }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            return;
        }
        if (answer.Success)
        {
            // The callback may have reloaded the game, and with it this controller.
            Instance.ExtendedAndRefresh(toldConversion);
        }
        else
        {
            LanguageTold = null;
            TW.StatsController.OpenV2("ug_failed_", (int)status);
            TW.StatsController.CountV2("debug", 1, "ug_failed", answer.ErrorCode.ToString(), status.ToString());
        }
    }

    /// <summary>Milliseconds by which the server's clock is ahead of this device's.</summary>
    private long serverIsAhead_;

    /// <summary>Seconds until a moment that the server names, in seconds since 1970: by its own clock, whatever this device's says.</summary>
    public long SecondsUntil(long moment) => moment - ServerNow / 1000;
    /// <summary>Milliseconds since 1970 by the server's clock.</summary>
    public long ServerNow => Utils.MillisecondsNow() + serverIsAhead_;

    public void ParseUserGetResponse(UserGetResponse data)
    {
        var user = data.user;
        if (user.currentServerTime > 0) serverIsAhead_ = user.currentServerTime - Utils.MillisecondsNow();
        if (user.pid.Length == 0) throw new InvalidDataException("A login was answered without a player");
        forceVcrLaunchPending_ = !data.OfflineUser && (data.forceVcrLaunch || user.forceVcrLaunch);
        NameInReports(user.pid);
        var before = user_?.Pid == user.pid ? user_ : null;
        UserModel model;
        if (data.OfflineUser && before != null) (model = before).GoOffline(user);
        else
        {
            model = new();
            model.SetUserGetData(data);
            if (before != null) model.KeepUntold(user, before);
            // The answer has told the purse already, by a number: other answers may have overtaken it, and this record with it.
            if (before != null && Purse.IsNumbered) Purse.Keep(model);
        }
        user_ = model;
        Purse.TakeLogin();
        (DuzuCache.blockCountStats, DuzuCache.blockOpenStats) = (user.blockCountStats, user.blockOpenStats);
        DuzuDZeroStatsController.LogEvent("visit", "user_parsed", "", DZeroStatEvent.UserLoadParsed);
        UserOnlineLoginComplete = !data.OfflineUser;
        isUserFetchComplete_ |= !data.OfflineUser;
        LoginSteps.Login.Run(data);
        if (before != null) TellBets(before.BetConfigs);

        model.Flush();
        if (!data.OfflineUser)
        {
            DuzuCache.PacWinnerName = user.pacWinnerName;
        }
        ShowPlayer();
        logStatsOnLoad(model, data.OfflineUser);
    }

    /// <summary>Makes the identity of this player the device's.</summary>
    internal void OnOnlineLoginComplete(bool offline = false)
    {
        if (user_ is not { } model) return;
        model.SetOnlineLogin(!offline);
        model.Flush();
        if (offline) return;
        DuzuCache.SaveUserInfo(model.Pid, model.Snid, model.Snuid, model.AccessToken);
        foreach (var tell in (Action<UserModel>[])[TellOthers, ChangeLanguage, CountReturn]) Log.Guard(() => tell(model));
    }

    private static void TellOthers(UserModel player)
    {
        TW.StatsController.GetInstance()?.setPid(player.Pid);
        ApplicationController.Instance.UpdateUserCredentials(player.Pid, player.Snid, player.Snuid);
    }

    private static void ChangeLanguage(UserModel player)
    {
        // The player has chosen another one since the server was asked.
        if (LanguageTold is { } sent && sent != DuzuCache.Language) return;
        var language = (Languages)player.Locale;
        if (language == Languages.NONE || !Enum.IsDefined(language) || language == DuzuCache.Language) return;
        LanguageManager.Instance.ChangeLanguage(language);
        LanguageTold = language;
    }

    private const int CountedDays = 7;

    /// <summary>Counts once a day in the first week that the player has come back.</summary>
    private static void CountReturn(UserModel player)
    {
        var day = player.DaysSinceAccountCreated + 1;
        var today = Utils.ConvertToUnixTimestamp(Clock.UtcNow.Date);
        if (player.LastLoginTimestamp != 0 && player.LastLoginTimestamp < today && day <= CountedDays)
            TWLogger.LogAnalyticsEvent($"d{day}", "userId", player.Pid);
    }

    private static void logStatsOnLoad(UserModel model, bool offline)
    {
        if (offline)
        {
            // A remembered record may only stand in until the server answers.
            if (!SessionController.Instance.OfflineLoad) return;
            var device = DeviceInfoController.Instance.GetDeviceStats().Replace('|', '-').Replace(',', ';').Replace('"', ';');
            TW.StatsController.CountV2("user_load", 1, "offline", DuzuCache.ClientVersion.ToString(), DuzuCache.Duid, device, model.Snuid);
            return;
        }
        TW.StatsController.CountV2("debug", (int)Math.Min(model.Coins, int.MaxValue), "mongo_coins", model.Coins.ToString(), "user_load",
            model.ShowAds.ToString());
        TW.StatsController.CountV2("settings", 1, "chat", model.IsChatBlocked() ? "blocked" : "unblocked", "userLoad");
        var (screen, dpi) = (Application.ScreenPixels, Application.Dpi);
        TW.StatsController.CountV2("debug", 1, "device_resolution_dpi", "", $"{(int)Math.Min(screen.X, screen.Y)}",
            $"{(int)Math.Max(screen.X, screen.Y)}", $"{(int)dpi}");
        TW.StatsController.OpenV2("player_loaded_" + model.Pid, (int)ApplicationController.Instance.TimeSinceResume);
        if (DeviceInfoController.Instance.GetUuid() is { Length: > 0 } uuid) TW.StatsController.CountV2("uuid", 1, uuid);
    }

    public void ParseUserGetResponseForDeletedUser(UserGetResponse data)
    {
        NameInReports(data.user.pid);
        user_ = new();
        user_.SetUserGetDataForDeletedUser(data);
        ShowPlayer();
    }

    public void ParseUserGetResponseForDeleteInitiatedUser(UserGetResponse data)
    {
        NameInReports(data.user.pid);
        var before = user_;
        user_ = new();
        user_.SetUserGetDataForDeleteInitiatedUser(data);
        // This answer has neither balances nor a face, and the player may still change their mind.
        if (before?.Pid == user_.Pid)
        {
            (user_.Coins, user_.Cash, user_.Xp) = (before.Coins, before.Cash, before.Xp);
            user_.SetSnAvatarId(before.SnAvatarId);
            user_.SetCountry(before.Country);
        }
        OnOnlineLoginComplete();
        ShowPlayer();
    }

    /// <summary>Tells the features that what is shown of the player has changed.</summary>
    private static void ShowPlayer() => FeatureList.Tell(feature => feature.OnPlayerChanged());

    private static void NameInReports(string pid)
    {
        TWLogger.SetUserId(pid);
        TWLogger.SetCustomKey("userPid", pid);
    }
}
