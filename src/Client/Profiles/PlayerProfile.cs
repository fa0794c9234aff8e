/*
 * Fills a player's card from one of two sources: the signed-in user's record, or the profile that
 * came with a player at the table. Both entry methods hand their values to ShowPerson, ShowLevel
 * and ShowGames, so the two cards look the same apart from the edit button. ShowPerson also
 * remembers whose card it is, and when the user's profile changes the card is filled again only if
 * it is the user's own.
 */
namespace Duzu;

/// <summary>One player's card: who they are, how far they have come, and how they play.</summary>
public sealed class PlayerProfile : PopupBase
{
    private const string StreaksExperiment = "duzu_profile_win_streaks";

    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Picture Flag = null!;
    [Bound] private Label CountryName = null!;
    [Bound] private Label Name = null!;
    [Bound] private SceneObject Edit = null!;
    [Bound] private Label StarLevel = null!;
    [Bound] private Label Xp = null!;
    [Bound] private ProgressBar LevelSlider = null!;
    [Bound] private Label GameWon = null!;
    [Bound] private Label TotalEarning = null!;
    [Bound] private Label PawnCapture = null!;
    [Bound] private Label TwoPlayerWon = null!;
    [Bound] private Label TwoVsTwoPlayerWon = null!;
    [Bound] private Label FourPlayerWon = null!;
    [Bound] private Label WinRateValue = null!;
    [Bound] private Label WinStreakValue = null!;
    [Bound] private Label WinMaxStreakValue = null!;
    [Bound] private SceneObject WinRateContainer = null!;
    [Bound] private SceneObject WinStreakContainer = null!;
    [Bound] private SceneObject WinMaxStreakContainer = null!;

    /// <summary>
    /// Empty until ShowPerson has run, so a profile update before that matches no user and changes
    /// nothing.
    /// </summary>
    private string pid_ = "";

    protected override void OnCreated() => UserController.Instance.OnPlayerProfileUpdated += OnProfileUpdated;

    protected override void OnDestroyed()
    {
        // The controller may already be gone when the card is destroyed, hence the nullable
        // instance. Without unsubscribing, the controller would go on calling a destroyed card.
        if (UserController.NullableInstance is { } users) users.OnPlayerProfileUpdated -= OnProfileUpdated;
    }

    private void OnProfileUpdated()
    {
        // A card that shows somebody else must not turn into the user's own because the user's
        // profile changed meanwhile.
        if (UserController.GetCurrentUser()?.Pid == pid_) SetUserPlayerProfile();
    }

    /// <summary>The player's own.</summary>
    public void SetUserPlayerProfile()
    {
        // With nobody signed in the card keeps what it has.
        if (UserController.GetCurrentUser() is not { } user) return;
        ShowPerson(user.Pid, user.Name, user.SnAvatarId, user.Country);
        ShowLevel(user.Xp);
        ShowGames(user.ProfileMeta, user.GamesPLayed, user.ProfileMeta.GamesWon, user.TotalEarning, user.PawnCaptured, user.GameWonPerMode);
        // During a game the others know the player by the name they have.
        Edit.SetActive(!SceneController.Instance.isGameScene());
    }

    /// <summary>Somebody's at the table, after the server has told it.</summary>
    public void SetotherPlayerProfile(int index)
    {
        // No game, no player at that index, or a player whose profile hasn't arrived: nothing is
        // filled in or counted.
        if (GameController.Instance.Game?.GetPlayerByIndex(index) is not { ProfileInfo: { } info } player) return;
        TW.StatsController.CountV2("popup", 1, "player_profile", player.Pid);
        ShowPerson(player.Pid, player.Name, player.SnAvt, player.CountryCode);
        ShowLevel(info.Xp);
        ShowGames(player.profileMeta, info.GamesPlayed, info.GamesWon, info.TotalEarning, info.PawnsCaptured, info.GamesWonByMode);
        Edit.SetActive(false);
    }

    private void ShowPerson(string pid, string name, int avatar, string country)
    {
        pid_ = pid;
        ProfilePic.Show(pid, avatar);
        // A name made up for offline play says nothing to the player, so a translated word stands
        // in its place.
        if (Utils.IsOfflineRandomName(name)) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(name);
        var home = CountriesConfiguration.Shipped.GetCountryById(country);
        Flag.Art = "Art/" + home.icon;
        CountryName.UpdateTokenAndRefresh(home.Token);
    }

    private void ShowLevel(long xp)
    {
        // Level, bar and text all come from one calculation on the same experience points, so they
        // can't disagree.
        var progress = LevelProgress.Of(xp);
        StarLevel.Text = $"{progress.Level}";
        LevelSlider.Value = progress.Part;
        progress.ShowOn(Xp);
    }

    /// <summary>
    /// The caller picks the totals because the two sources keep them in different places; only the
    /// win rate and the streaks are read from meta in both cases.
    /// </summary>
    private void ShowGames(ProfileMeta meta, long played, long won, long earned, long captured, IReadOnlyDictionary<GameType, long> wonByTable)
    {
        GameWon.UpdateTokenAndRefresh("GAMES_WON_PROFILE_POPUP", new Dictionary<string, string> { ["WON"] = $"{won}", ["TOTAL"] = $"{played}" });
        TotalEarning.Text = Utils.GetLocaleNumber(earned);
        PawnCapture.Text = $"{captured}";
        // A table type missing from the dictionary counts as 0 wins.
        foreach (var (label, table) in new[] { (TwoPlayerWon, GameType.TYPE_1v1), (TwoVsTwoPlayerWon, GameType.TYPE_2v2), (FourPlayerWon, GameType.TYPE_4p) })
            label.Text = $"{wonByTable.GetValueOrDefault(table)}";
        WinRateValue.Text = meta.WinRate + "%";
        WinStreakValue.Text = meta.WinStreak;
        WinMaxStreakValue.Text = meta.MaxWinStreak;
        // Variant 1 shows none of the three boxes, 2 shows both streaks, and 3 adds the win rate.
        // The labels are filled in any case; only their containers are switched.
        var variant = ExperimentController.Instance.GetVariantForExperiment(StreaksExperiment);
        WinRateContainer.SetActive(variant == 3);
        WinStreakContainer.SetActive(variant > 1);
        WinMaxStreakContainer.SetActive(variant > 1);
    }

    /// <summary>
    /// Editing happens in a popup of its own; the card learns of the result through
    /// OnPlayerProfileUpdated.
    /// </summary>
    private void EditButton()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "profile_pic", "profile_tab");
        TW.StatsController.CountV2("button", 1, "PlayerProfilePopup", "editButtonPressed");
        ActionShowPopup.Create(POPUPS.EDIT_POPUP).RunAction();
    }
}
