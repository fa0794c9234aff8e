namespace Duzu;

/// <summary>Holds the signed-in player, and changes them as the server says.</summary>
public sealed partial class UserController : AbstractController<UserController>
{
    private bool forceVcrLaunchPending_;
    private bool isUserFetchComplete_;
    private bool? isUpgrade_;

    /// <summary>The current player. Every login replaces the model: don't keep it.</summary>
    public UserModel? user_ { get; private set; }
    public UserModel? User => user_;
    public static UserModel? GetCurrentUser() => NullableInstance?.user_;
    public void SetCurrentUser(UserModel? user) => user_ = user;

    /// <summary>Whether there is a start screen in place of the lobby: the server has a first game for the player, who hasn't finished it.</summary>
    public static bool goToFtueStartScreen => !DuzuCache.FirstGameLoadDone && GetCurrentUser()?.FirstGameData != null;

    public bool userFetchInProgress_ { get; private set; }
    public void UpdateUserFetchInProgress(bool value) => userFetchInProgress_ = value;
    public bool UserFetchComplete => isUserFetchComplete_;
    /// <summary>False while a login is on its way, and after one that was made offline.</summary>
    public bool UserOnlineLoginComplete { get; set; }
    public bool ExtendedUserDataFetchComplete { get; set; }

    public News<ReceiptGetResponse> OnUserReceiptGetResponse { get; } = new();

    protected override void Initialize()
    {
        LoadCachedUser();
        _ = new Renewal(this, () => (isUntold_ || toldDay_ > 0 && toldDay_ != Today) && SceneController.Instance.IsInLobby(), AskForNewDay);
    }

    public bool ForceVcrLaunchPending => forceVcrLaunchPending_;
    public void ClearForceVcrLaunch() => forceVcrLaunchPending_ = false;

    public bool EligibleFor2026Exps =>
        ExperimentController.Variant(ExperimentNames.DUZU_CONTEXTUAL_POWERUP_FTUE) > 1
            || ExperimentController.Variant(ExperimentNames.DUZU_POWERUP_ADOPTION_V1) >= 2
            || ExperimentController.Variant(ExperimentNames.DUZU_POWERUP_INTRODUCTION_V1) > 1;

    /// <summary>What every request of the player's starts with.</summary>
    public Dictionary<string, string> getRequestParams() => new()
    {
        ["access_token"] = user_?.AccessToken ?? "",
        ["duid"] = DuzuCache.Duid,
        ["pid"] = user_?.Pid ?? "",
    };

    private static string Api(string path) => UserApiController.Instance.getActiveApiUrl() + path;
}
