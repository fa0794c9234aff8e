namespace Duzu;

public enum LoginModes
{
    /// <summary>Signs in as a guest, or with the identity that the device remembers.</summary>
    LOGIN_ANONYMOUS = 0,
    /// <summary>Signs in at the social network.</summary>
    LOGIN_FACEBOOK = 1,
    LOGIN_OFFLINE = 2,
}

/// <summary>Takes the device from the loading scene to a signed-in player. Its parts, in the order they come into play: mode, answer, next scene.</summary>
public sealed partial class LoginController : AbstractController<LoginController>
{
    private const string BlankSpinner = " ";

    /// <summary>
    /// Whether the login waits, for the loading scene, or for the player's choice of a language or a way to sign in: nothing else begins one.
    /// </summary>
    private bool isWaiting_ = true;
    /// <summary>Whether a login runs; another start is ignored.</summary>
    private bool loginInProgress;
    /// <summary>Whether the server has confirmed the player in this session.</summary>
    public bool IsLoggedIn { get => SessionController.Instance.HasPlayer; private set => SessionController.Instance.HasPlayer = value; }

    protected override void OnStarted()
    {
        Follow(NetworkController.Instance.OnNetworkTypeChange, ProcessNetworkChange);
        Follow(UserController.Instance.SawOldPrice, OnToldAnew);
        Follow(UserController.Instance.BecameUnknown, () =>
        {
            IsLoggedIn = false;
            ProcessNetworkChange();
        });
    }

    /// <summary>Prepares the ways to sign in once after the program's start: the server can switch the social network off.</summary>
    public static void Setup()
    {
        var form = new Dictionary<string, string>
        {
            ["pid"] = DuzuCache.Pid, ["access_token"] = DuzuCache.AccessToken, ["snuid"] = DuzuCache.Snuid, ["snid"] = $"{DuzuCache.Snid}",
        };
        NetworkController.Instance.PostRequestAsync<FbLoginFlowSetupResponse>(UserApiController.Instance.getActiveApiUrl() + "/user/fbLoginFlowSetup", form,
            answer => { if (answer is { Success: true, Payload: { } told }) DuzuCache.FbLoginEnabled = told.FBLoginEnabled; });
    }

    /// <summary>Begins, as the loading scene has started.</summary>
    public void OnLoadingSceneLoad()
    {
        DuzuCache.Init();
        isFirstGameStarting = false;
        UserController.Instance.LoadCachedUser();
        SetLoginScreen();
        TW.StatsController.CountV2("visit", 1, "login_screen", ApplicationController.Instance.TimeSinceAppLoad.ToString());
    }

    /// <summary>
    /// Begins the login. At the first start the player chooses a language before, on a screen that says that this accepts the privacy policy.
    /// </summary>
    public void SetLoginScreen()
    {
        if (DuzuCache.Language != Languages.NONE) startLoginProcess();
        else ShowLanguageSelectScreen();
    }

    private void ShowLanguageSelectScreen()
    {
        isWaiting_ = true;
        HideLoginButtons(false);
        SetSpinnerText(BlankSpinner);
        RunInLoadingScene(ShowLanguageSelectionAction.Create());
        TW.StatsController.OpenV2("language_show", (int)ApplicationController.Instance.TimeSinceResume);
    }

    /// <summary>Has the next login ask how to sign in, instead of beginning a new player.</summary>
    public void AskHowToSignIn() => DuzuCache.BlockAutoGuestLogin = true;

    /// <summary>Stores the language that the player has chosen at the first start, and begins the login that waited for it.</summary>
    public void SetLanguage(Languages language)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        TW.StatsController.OpenV2("set_lang_" + DuzuCache.Duid, 0);
        startLoginProcess();
    }

    /// <summary>
    /// Signs in anew when the language or a price has changed: texts and prices from the server are those of the last login. It waits until the player is
    /// in the lobby and the server can be reached.
    /// </summary>
    public void OnToldAnew()
    {
        if (IsLoggedIn || UserController.Instance.userFetchInProgress_) ProcessNetworkChange();
    }

    private static void SetSpinnerText(string token) => ActionSetSpinnerText.Create(token).RunAction();

    private static void ShowLoginButtons()
    {
        Instance.isWaiting_ = true;
        PreloadController.Instance.OnLoadingSceneStable();
        RunInLoadingScene(ShowLoginButtonAction.Create());
    }

    private static void HideLoginButtons(bool showSpinner)
    {
        if (SceneController.Instance.IsInLoading()) RunInLoadingScene(HideLoginButtonAction.Create(showSpinner));
    }

    private static void RunInLoadingScene(AbstractAction action)
    {
        if (ActionController.Instance.IsLoadingCompInitialized()) action.RunAction();
        else SceneController.Instance.QueueActionOnSceneLoad(SceneController.LOADING_SCENE_NAME, action.RunAction);
    }

    /// <summary>Shows the ways to sign in, and says it if the session has ended.</summary>
    private static void OfferLoginButtons()
    {
        HideLoginButtons(false);
        SetSpinnerText(BlankSpinner);
        ShowLoginButtons();
        if (!hasSessionEnded_) return;
        hasSessionEnded_ = false;
        ShowWhenPossible(ActionShowGenericPopup.Create("NOTE", "SESSION_ENDED_TEXT", primaryButtonText: "PRIVACY_OKAY"));
    }
}
