namespace Duzu;

/// <summary>
/// Something that shows itself in the lobby when its turn comes. Whenever nothing else is open, the one with the highest weight is shown, as long as the
/// visit has room for it. Each is shown once a visit, unless <see cref="GoOn"/> asks for another turn.
/// </summary>
/// <param name="isLeft">Whether there is something to show. Null while the server is still to say: nothing lighter comes before.</param>
/// <param name="show">Shows the first of it.</param>
public sealed class LobbyTurn(Func<bool?> isLeft, Action show)
{
    private sealed class Visit
    {
        public int Shown { get; set; }
        public bool HasOpened { get; set; }
        /// <summary>The time when something was last open. Another window may come out of it.</summary>
        public double BusyAt { get; set; }
        /// <summary>
        /// The time until which the lobby shows no windows by itself, when the player comes back from a game soon after a visit with a window.
        /// </summary>
        public double RestsUntil { get; init; }
    }

    internal const int NoLimit = -1;
    private const int RoomForPrizes = 2;
    private const double Rest = 600, Breath = .5;

    private static readonly PerSession<Visit> now_ = new(static () => new());
    private static readonly PerSession<List<LobbyTurn>> row_ = new(static () => []);
    private static readonly PerSession<List<Task>> awaited_ = new(static () => []);

    private readonly Func<bool?> isLeft_ = isLeft;
    private readonly Action show_ = show;
    private Visit? shownOn_;

    public LobbyWeight Weight { get; init; } = LobbyWeight.Prize;
    /// <summary>Whether this turn shows nothing itself, but asks features what they have to show. Only what they show counts as shown.</summary>
    internal bool IsQuestion { get; init; }

    private bool? IsLeft => LobbyEntries.Ask(isLeft_, false);
    /// <summary>Whether this can be shown on the present visit. Without a network only what is urgent can: nobody could take a prize or an offer.</summary>
    private bool IsDue => shownOn_ != now_.Value && HasPlace(Weight)
        && (Weight >= LobbyWeight.Urgent || NetworkController.Instance.GetNetworkReachability() != Reachability.NotReachable);

    internal static int Limit => UserController.GetCurrentUser()?.MaxPopUpPerLobbyVisit ?? 0;
    internal static bool HasLimit => Limit != NoLimit;

    /// <summary>
    /// Lets this wait for its turn; nothing changes when it waits already. It stops waiting by itself when there is nothing left to show.
    /// </summary>
    public void Offer()
    {
        if (!row_.Value.Contains(this)) row_.Value.Add(this);
    }

    /// <summary>Says that the player has taken what was shown. If there is more, it waits for another turn.</summary>
    public void GoOn()
    {
        shownOn_ = null;
        Offer();
    }

    /// <summary>
    /// Shows something urgent, or something that the player waits for, as soon as nothing else is open. Calling it again with the same question changes
    /// nothing.
    /// </summary>
    public static void ShowSoon(Action show, Func<bool?> isDue)
    {
        if (!row_.Value.Exists(turn => turn.isLeft_ == isDue)) new LobbyTurn(isDue, show) { Weight = LobbyWeight.Urgent }.Offer();
    }

    /// <summary>Shows something urgent, or something that the player waits for, once and as soon as nothing else is open.</summary>
    public static void ShowSoon(Action show) => ShowOnce(LobbyWeight.Urgent, show);

    /// <summary>Shows news or an offer, when nothing else is open and the visit has room for it.</summary>
    /// <param name="isTrue">Whether there is still a reason; asked until its turn has come.</param>
    public static void ShowWhenCalm(Action show, Func<bool> isTrue) => ShowOnce(LobbyWeight.News, show, isTrue);

    public static void ShowOnce(LobbyWeight weight, Action show, Func<bool>? isTrue = null)
    {
        var isLeft = true;
        new LobbyTurn(() => isLeft && isTrue?.Invoke() != false, () =>
        {
            isLeft = false;
            show();
        }) { Weight = weight }.Offer();
    }

    /// <summary>Shows something at once, or in the lobby when a game has begun since the player asked for it.</summary>
    /// <param name="askedAt">What <see cref="Match.Here"/> was as they asked.</param>
    public static void ShowUnlessPlaying(Action show, string? askedAt)
    {
        if (Match.HasBegunSince(askedAt)) ShowSoon(show);
        else show();
    }

    /// <summary>Keeps the lobby free while the server is asked for something that is then shown: nothing else opens meanwhile.</summary>
    public static Task<T> KeepFree<T>(Task<T> answer)
    {
        awaited_.Value.Add(answer);
        return answer;
    }

    /// <summary>Whether this visit has room for something that shows itself without a turn. It's then counted by <see cref="CountShown"/>.</summary>
    /// <param name="passesBy">Whether it only passes by, as a bubble does: it may come while windows rest.</param>
    public static bool HasRoomFor(LobbyWeight weight, bool passesBy = false) =>
        weight >= LobbyWeight.Urgent || HasPlace(weight, passesBy) && !IsPlaceKept && !row_.Value.Exists(turn => turn.Weight > weight && turn.IsDue);

    private static bool HasPlace(LobbyWeight weight, bool passesBy = false) => !HasLimit || weight switch
    {
        >= LobbyWeight.Urgent => true,
        >= LobbyWeight.Prize => now_.Value.Shown < Math.Max(RoomForPrizes, Limit),
        _ => now_.Value.Shown < Math.Max(1, Limit) && (passesBy || !(Limit == 1 && IsAfterGame && Clock.RealTime < now_.Value.RestsUntil)),
    };

    internal static bool IsAnyDue => row_.Value.Exists(static turn => turn.IsDue);
    /// <summary>Whether the player has nothing but the lobby before them: what opens behind another window is seen by nobody.</summary>
    internal static bool IsNothingOpen =>
        Stage.Current.IsInUse && SceneController.Instance.IsLobbyLoaded() && PopupController.Instance is { AutoPopupsInitialized: true } popups
            && popups.NoPopupToBeShown() && !DuzuRewardController.Instance.IsShowing;
    private static bool IsAfterGame => SceneController.Instance.IsLastScene(SceneController.GAME_SCENE_NAME);
    private static bool IsPlaceKept => awaited_.Value.Exists(static task => !task.IsCompleted);

    /// <summary>Counts something that is shown on this visit, whoever has asked for it.</summary>
    /// <param name="passesBy">Whether it only passes by, as <see cref="HasRoomFor"/> was told.</param>
    internal static void CountShown(bool passesBy = false)
    {
        now_.Value.Shown++;
        now_.Value.HasOpened |= !passesBy;
        now_.Value.BusyAt = Clock.RealTime;
    }

    internal static void BeginVisit() =>
        now_.Value = new() { RestsUntil = now_.Value.HasOpened ? Clock.RealTime + Rest : now_.Value.RestsUntil };

    /// <summary>Shows what is next, when nothing is open; asked in each frame.</summary>
    internal static void ShowNext()
    {
        if (!SceneController.Instance.IsInLobby()) return;
        var row = row_.Value;
        // Also while something is open: a bonus that is collected there may be followed by the next one.
        row.RemoveAll(static turn => turn.IsLeft == false);
        if (!IsNothingOpen || LobbyAutoShowScheduler.IsGameAskedFor || IsPlaceKept || EventHubLobbyType.IsTelling) now_.Value.BusyAt = Clock.RealTime;
        if (Clock.RealTime < now_.Value.BusyAt + Breath || row.Where(static turn => turn.IsDue).MaxBy(static turn => turn.Weight) is not { IsLeft: true } next)
            return;
        next.shownOn_ = now_.Value;
        // What isn't taken waits behind the others the next time.
        row.Remove(next);
        row.Add(next);
        if (!next.IsQuestion) CountShown();
        Log.Guard(next.show_);
    }
}
