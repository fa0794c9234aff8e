using System.Collections;

namespace Duzu;

/// <summary>Celebrates a new level, with some noise.</summary>
public sealed class LevelUpPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label LevelText = null!;
    [Bound] private SceneObject Coins = null!;
    [Bound] private Label CoinsText = null!;
    [Bound] private Label OpensText = null!;
    [Bound] private Animator BannerAnimation = null!;
    [Bound] private ParticleEmitter Confeti = null!;

    public void OnPopupEnable()
    {
        SoundManager.Instance.StopChannel("music");
        SoundManager.Instance.PlaySound("Sounds/Duzu_NewLevelUp", SOUNDPOOL.COMMON);
        var reached = UserController.GetCurrentUser()?.Level ?? 1;
        // The result may have noted the level as told while this was opening: it still says what the level brings.
        ShowGains(DuzuCache.CelebratedLevel is > 0 and var told && told < reached ? told : reached - 1, reached);
        Told();
        var level = $"{reached}";
        LevelText.Text = level;
        LevelText.FontSize = level.Length switch { 1 => 230, 2 => 190, _ => 118 };
        BannerAnimation.Play("LevelUP_Banner");
        Confeti.Burst();
    }

    /// <summary>Notes that the player knows of the level, and needn't be told again.</summary>
    internal static void Told()
    {
        DuzuCache.CelebratedLevel = UserController.GetCurrentUser()?.Level ?? 1;
        DuzuCache.ShowCommunityPopup = true;
        TW.StatsController.CountV2("debug", 1, "community", "marked_for_open", "level_up");
    }

    /// <summary>Notes that the result has shown the level. Which games it opens is told later, in the lobby.</summary>
    internal static void ToldAfterGame(int level)
    {
        DuzuCache.OpenedGames = [.. DuzuCache.OpenedGames, .. OpenedBy(DuzuCache.CelebratedLevel, level)];
        Told();
    }

    /// <summary>Says what a level has opened, as soon as nothing else is in front.</summary>
    internal static IEnumerator TellOpened()
    {
        yield return Wait.Until(() => LobbyAction.IsLobbyFree() && !NewsPlace.IsTaken);
        if (DuzuCache.OpenedGames is not { Count: > 0 } opened) yield break;
        Toast.Show("LEVEL_UP_OPENS", ("GAME", NamesOf(opened)));
        DuzuCache.OpenedGames = [];
    }

    /// <summary>The kinds of games that have opened between two levels.</summary>
    private static IEnumerable<RuleType> OpenedBy(int before, int reached)
    {
        var user = UserController.GetCurrentUser();
        return GameRulesConfiguration.Packed.Rules.Keys.Where(rule => user?.IsRuleExperimentOn(rule) == true
            && user.GetRuleUnlockLevel(rule) is var level && level > before && level <= reached);
    }

    private static string NamesOf(IEnumerable<RuleType> games) =>
        LanguageUtils.List(games.Select(game => LanguageManager.Instance.GetText(GameRulesConfiguration.Packed.Rules[game].Name.ToUpperInvariant())));

    public void OnPopupDisable() => SoundManager.Instance.PlayBGMusic();

    private void ShowGains(int before, int reached)
    {
        var user = UserController.GetCurrentUser();
        var coins = (user?.LevelUpCoins ?? 0) * (reached - before);
        Coins.SetActive(coins > 0);
        CoinsText.Text = "+" + Utils.GetLocaleNumber(coins);
        var names = NamesOf(OpenedBy(before, reached));
        OpensText.Object.SetActive(names.Length > 0);
        OpensText.UpdateTokenAndRefresh("LEVEL_UP_OPENS", ("GAME", names));
    }

    private void OnClickOkay()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        Hide();
        TW.StatsController.CountV2("button", 1, "okay", "level_up");
    }
}

/// <summary>Celebrates in the lobby a level that no result has told of: the game was left, or rewards have brought it.</summary>
public sealed class LevelUpLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.LEVELUP_POPUP;
    public int GetPriority() => 491;
    public LobbyWeight Weight => LobbyWeight.Urgent;
    public bool CanShow() => IsNews;
    internal static bool IsNews => DuzuCache.CelebratedLevel > 0 && UserController.GetCurrentUser()?.Level > DuzuCache.CelebratedLevel;
}

public sealed class LevelUpFeature : Feature
{
    private static readonly PerSession<int> levelOnArrival_ = new(static () => 0), levelOfEvents_ = new(static () => 0);

    /// <summary>Notes what the player had reached before coming to this device, which isn't news.</summary>
    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        var moves = answer.user.Part<LoginAccountLogin>().moves;
        if (DuzuCache.CelebratedLevel == 0 || DuzuCache.DeviceMoves > 0 && DuzuCache.DeviceMoves != moves)
            DuzuCache.CelebratedLevel = PlayerLevelsConfig.Shipped.GetLevelForXp(answer.user.xp ?? 0);
        DuzuCache.DeviceMoves = moves;
    }

    /// <summary>Looks for a new level: rewards bring experience, too, and one can be reached in the lobby.</summary>
    public override void OnLobbyLoaded()
    {
        levelOnArrival_.Value = UserController.GetCurrentUser()?.Level ?? 0;
        AskForEvents();
        ActionController.Instance.StartRoutine(LevelUpPopup.TellOpened());
        UserController.Instance.AddEconomyUpdateListener(ShowLevel);
    }

    /// <summary>Asks for the live events that open with a level, which only the server knows.</summary>
    private void AskForEvents()
    {
        var level = UserController.GetCurrentUser()?.Level ?? 0;
        if (levelOfEvents_.Value > 0 && level > levelOfEvents_.Value) Vantor.VantorController.Instance.SendVantorServiceConnect();
        levelOfEvents_.Value = level;
    }

    private void ShowLevel(EconomyUpdateEventArgs change)
    {
        AskForEvents();
        // Players who come into the lobby with a new level are told with all else that is new.
        if (LevelUpLobbyAutoShow.IsNews && UserController.GetCurrentUser()!.Level != levelOnArrival_.Value && SceneController.Instance.IsInLobby()
            && PopupController.Instance.AutoPopupsInitialized)
            LobbyTurn.ShowSoon(ActionShowPopup.Create(POPUPS.LEVELUP_POPUP).RunAction, static () => LevelUpLobbyAutoShow.IsNews);
    }
}
