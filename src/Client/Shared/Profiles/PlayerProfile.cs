/*
 * Shows a player's card in two steps: Show fills it at once with what is known, then Complete asks
 * ProfileService for the rest and fills it again. The person on display is shared by nearly all
 * methods, and also tells Complete whether its answer still belongs to the card. Changes to the
 * player's own profile or inventory refresh their card while it is open. Other features add to it
 * through IProfilePart views and ProfileButton rows, and the buttons are checked again at a steady
 * beat.
 */
namespace Duzu;

/// <summary>A part of a player's card that another feature adds, with a view of its own.</summary>
public interface IProfilePart { void Show(PlayerProfileModel person); }

/// <summary>One player's card: who they are, how they play, what they play with, and what others can do with them.</summary>
public sealed class PlayerProfile : PopupBase, IPopupDisable
{
    private const string StreaksExperiment = "duzu_profile_win_streaks";
    private const float Beat = .5f;
    /// <summary>
    /// Each is a switch on the plate. Fill sets the one that matches and clears the other; a plain
    /// name clears both.
    /// </summary>
    private static readonly string[] nameLooks_ = ["gold", "diamond"];
    /// <summary>The kinds of things on the shelf. The frame isn't among them, as it's shown round the picture.</summary>
    private static readonly string[] thingsShown_ = ["dice", "pawn", "board", "trail"];

    [Bound] private Portrait ProfilePic = null!;
    [Bound] private CountryFlag Flag = null!;
    [Bound]
    private Label FailedText = null!, CountryName = null!, Name = null!, StarLevel = null!, Xp = null!, GameWon = null!, TotalEarning = null!,
        PawnCapture = null!;
    [Bound]
    private Label TwoPlayerWon = null!, TwoVsTwoPlayerWon = null!, FourPlayerWon = null!, WinRateValue = null!, WinStreakValue = null!,
        WinMaxStreakValue = null!;
    [Bound] private ProgressBar LevelSlider = null!;
    [Bound] private SceneObject WinRateContainer = null!, WinStreakContainer = null!, WinMaxStreakContainer = null!;
    [Bound]
    private SceneObject Computer = null!, SpinnerContainerForPartialData = null!, Failed = null!, Retry = null!, Shelf = null!, Edit = null!,
        Buttons = null!, BoosterXpComp = null!, ReferralCopy = null!;
    [Bound] private ReddotNotif ProfileNotifBadge = null!;
    /// <summary>The parts with the player's record. The computer has none.</summary>
    [Bound] private SceneObject[] Record = null!;
    /// <summary>The games won by table, which only servers know.</summary>
    [Bound] private SceneObject Wins = null!;
    /// <summary>
    /// The template for the shelf. It lives among the shelf's children, so ShowThings must spare it
    /// when clearing.
    /// </summary>
    [Bound] private InventoryCardItem Thing = null!;
    [Bound] private Looks Plate = null!;
    [Bound] private Button ButtonTemplate = null!;
    private readonly List<(ProfileButton Row, Button Button)> buttons_ = [];

    /// <summary>
    /// Replaced by each Fill. Complete compares it with the person it asked about, so a new object
    /// makes a pending answer void.
    /// </summary>
    private PlayerProfileModel person_ = new();
    private string source_ = PROFILE_VIEW_SOURCES.FRIENDS_POPUP;

    private bool isSelfProfile => person_.pid == UserController.GetCurrentUser()?.Pid;

    protected override void OnCreated()
    {
        Follow(UserController.Instance.OnPlayerProfileUpdated, OnProfileUpdated);
        Follow(InventoryController.Instance.OnInventoryUpdate, ShowOwnThings);
        foreach (var row in FeatureList.Rows<ProfileButton>().OrderBy(button => button.Order))
        {
            var button = Views.Copy(ButtonTemplate, Buttons);
            button.Object.Name = row.Name;
            // Row and button are captured per round of the loop, so each button presses its own
            // row.
            button.Clicked += () => Press(row, button);
            buttons_.Add((row, button));
        }
    }

    private void OnProfileUpdated()
    {
        // The new model replaces the shown one, and an answer still on its way for the old one is
        // dropped.
        if (IsRunning && isSelfProfile) Show(ActionShowPlayerProfile.Self);
    }

    /// <summary>Shows what the player uses now: they can put something else on in a popup above their card. A game goes on with what it began with.</summary>
    private void ShowOwnThings()
    {
        if (!IsRunning || !isSelfProfile || SceneController.Instance.isGameScene()) return;
        // Only the things are written into the present model. It stays the same object, so a
        // pending answer from the server is still accepted.
        var now = ActionShowPlayerProfile.Self;
        (person_.things, person_.levels) = (now.things, now.levels);
        ShowThings();
    }

    /// <summary>Shows what is known of a player by now; the server completes it.</summary>
    /// <param name="source">One of <see cref="PROFILE_VIEW_SOURCES"/>.</param>
    public void Show(PlayerProfileModel person, string? source = null)
    {
        source_ = source ?? PROFILE_VIEW_SOURCES.FRIENDS_POPUP;
        Fill(person);
        Failed.SetActive(false);
        Buttons.SetActive(true);
        // A button may still wait for an answer about the player who was shown before.
        foreach (var (_, button) in buttons_) Utils.HideSpinner(button.Object);
        // Only the first word counts, so a number or the like may follow it.
        var isComputer = person.name.Split(' ')[0] == PlayerNames.Computer;
        Computer.SetActive(isComputer);
        // No games played is taken as a sign that the record is still missing. A friend opened
        // with just id, name and picture gets the spinner and no record; one with 12 games shows
        // the record right away. Someone who really has played none sees the spinner until the
        // answer comes.
        SpinnerContainerForPartialData.SetActive(!isComputer && !isSelfProfile && person.played == 0);
        SetKnown(!isComputer && !SpinnerContainerForPartialData.ActiveSelf);
        // During a game the others know the player by the name they have.
        Edit.SetActive(isSelfProfile && !SceneController.Instance.isGameScene());
        if (isSelfProfile && UserController.GetCurrentUser()!.HasProfileNews) ProfileNotifBadge.ShowDot();
        else ProfileNotifBadge.UpdateNum(0);
        BoosterXpComp.SetActive(isSelfProfile);
        ReferralCopy.SetActive(isSelfProfile);
        // Has to follow Fill, which decides whether the streaks are visible at all.
        PointOutStreaks();
        // Repeated because a row's answers about the player can change while the card is open.
        Schedule(RefreshButtons, 0, Beat);
        if (!isComputer) Log.Watch(Complete());
    }

    /// <summary>Points out the games won in a row, once, when the player has some.</summary>
    private void PointOutStreaks()
    {
        // False on any later call, which also takes the highlight off again. The flag is stored
        // only once the highlight was really shown.
        var isNew = isSelfProfile && person_.bestStreak > 0 && WinStreakContainer.ActiveSelf && !DuzuCache.ShownProfileMetaHighlight;
        foreach (var info in Object.GetComponentsInChildren<ProfileMetaInfoHighlight>(true)) info.SetHighlight(isNew);
        DuzuCache.ShownProfileMetaHighlight |= isNew;
    }

    private void SetKnown(bool isKnown)
    {
        foreach (var part in Record) part.SetActive(isKnown);
        // Hides the split by table when it is evidently missing: 12 games won with zeros at all
        // three tables. With no wins the zeros are right, so they are shown.
        Wins.SetActive(isKnown && (person_.won == 0 || person_.gw1 + person_.gw2 + person_.gw4 > 0));
    }

    public void OnPopupDisable() => CancelAll();

    private async Task Complete()
    {
        var asked = person_;
        var (person, isGone, reason) = await ProfileService.Instance.GetProfile(asked, source_);
        // The card may have been closed, or may show somebody else, by the time the answer comes.
        if (!IsRunning || person_ != asked) return;
        if (isGone) SetKnown(false);
        // Reads the spinner before it is switched off below. If the record was already on display,
        // a failed request goes unmentioned and the known data stays.
        Failed.SetActive(isGone || person == null && SpinnerContainerForPartialData.ActiveSelf);
        FailedText.UpdateTokenAndRefresh(reason);
        // Trying again makes no sense for a player who is gone.
        Retry.SetActive(!isGone);
        Buttons.SetActive(!isGone);
        SpinnerContainerForPartialData.SetActive(false);
        if (person == null) return;
        // The answer replaces the whole model, so the league in which they met is carried over,
        // before Fill hands the model to the parts.
        person.metInLeague = asked.metInLeague;
        Fill(person);
        // Comes after Fill, as it reads the wins of the new model.
        SetKnown(true);
    }

    private void RetryButton()
    {
        SoundManager.Instance.PlayClickSound();
        // Passes the source along; without it Show would fall back to the friends popup.
        Show(person_, source_);
    }

    private void Fill(PlayerProfileModel person)
    {
        // Set first, as the helpers called below read the field and not the parameter.
        person_ = person;
        ProfilePic.Show(person.pid, person.avatar);
        if (Utils.IsOfflineRandomName(person.name)) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(person.name);
        var shine = NameInGoldController.Instance.HasNameInGold(person.pid, person.NameLook, FakeNameInGoldType.InGame);
        foreach (var look in nameLooks_) Plate.Set(look, look == shine);
        var home = CountriesConfiguration.Shipped.GetCountryById(person.country);
        Flag.Show(home);
        CountryName.UpdateTokenAndRefresh(home.Token);
        var progress = LevelProgress.Of(person.xp);
        StarLevel.Text = $"{progress.Level}";
        LevelSlider.Value = progress.Part;
        progress.ShowOn(Xp);
        UpdateProfileMetaUI();
        ShowThings();
        foreach (var part in Object.GetComponentsInChildren<IProfilePart>(true)) part.Show(person);
    }

    private void UpdateProfileMetaUI()
    {
        GameWon.UpdateTokenAndRefresh("GAMES_WON_PROFILE_POPUP", ("WON", Utils.GetLocaleNumber(person_.won)), ("TOTAL", Utils.GetLocaleNumber(person_.played)));
        TotalEarning.Text = Utils.GetLocaleNumber(person_.earnings);
        PawnCapture.Text = Utils.GetLocaleNumber(person_.captures);
        foreach (var (label, table) in new[] { (TwoPlayerWon, GameType.TYPE_1v1), (TwoVsTwoPlayerWon, GameType.TYPE_2v2), (FourPlayerWon, GameType.TYPE_4p) })
            label.Text = Utils.GetLocaleNumber(person_.WinsAt(table));
        // The rest is cut off: 7 won of 12 gives 700 / 12, shown as 58%. With no games the divisor
        // is 1, which gives 0%.
        WinRateValue.Text = $"{person_.won * 100 / Math.Max(1, person_.played)}%";
        WinStreakValue.Text = Utils.GetLocaleNumber(person_.streak);
        WinMaxStreakValue.Text = Utils.GetLocaleNumber(person_.bestStreak);
        // Variant 3 shows win rate and streaks, 2 the streaks alone, and lower ones neither.
        var variant = ExperimentController.Variant(StreaksExperiment);
        WinRateContainer.SetActive(variant == 3);
        WinStreakContainer.SetActive(variant > 1);
        WinMaxStreakContainer.SetActive(variant > 1);
    }

    private void ShowThings()
    {
        // Copied to an array first, because destroying children changes the collection being
        // walked.
        foreach (var old in Shelf.Children.Where(child => child != Thing.Object).ToArray()) old.Destroy();
        int LevelOf(string kind) => person_.levels.GetValueOrDefault(kind, 1);
        // Keeps the order of the kinds. A kind without a known card gives null, which matches
        // neither pattern and drops out. A default trail is left out too, while default dice stay.
        var things = (from kind in thingsShown_
                      let thing = person_.things.TryGetValue(kind, out var id) ? InventoryController.Instance.FindCard($"{kind}_{id}") : null
                      where thing is { Kind: not "trail" } or { assetId: not "default" }
                      select thing).ToArray();
        foreach (var thing in things) Views.Copy(Thing, Shelf).SetImage(thing.Kind, thing.LookAt(LevelOf(thing.Kind)), thing.rarity, isStill: true);
        Shelf.SetActive(things.Length > 0);
        ProfilePic.ShowFrame(person_.things.GetValueOrDefault("frame", ""), LevelOf("frame"));
    }

    private void RefreshButtons()
    {
        foreach (var (row, button) in buttons_)
        {
            // Nothing can be done with oneself or the computer, so no row is even asked about
            // them.
            var isThere = !isSelfProfile && !Computer.ActiveSelf && row.IsThere(person_.pid);
            button.Object.SetActive(isThere);
            if (!isThere) continue;
            button.Label!.UpdateTokenAndRefresh(row.Token(person_.pid));
            // A button with a spinner stays locked; a later beat frees it once the spinner is
            // gone, if the row allows.
            button.Interactable = row.CanPress(person_.pid) && !Utils.IsBusy(button.Object);
            button.GetComponent<Looks>()!.Set("cream", row.IsQuiet);
        }
    }

    private void Press(ProfileButton row, Button button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "PlayerProfilePopup", row.Counted?.Invoke(person_.pid) ?? row.Name, person_.pid);
        row.Press(person_, button);
        // Shows the effect of the press at once, without waiting for the next beat.
        RefreshButtons();
    }

    private void EditButton()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "profile_pic", "profile_tab");
        TW.StatsController.CountV2("button", 1, "PlayerProfilePopup", "editButtonPressed");
        // The player is about to see the pictures themselves, so they needn't be told any more
        // that a borrowed one has run out.
        if (UserController.GetCurrentUser() is { HasExpiredProfile: true }) DuzuCache.ShouldCheckProfileAdExpiry = false;
        ActionShowPopup.Create(POPUPS.EDIT_POPUP).RunAction();
    }
}
