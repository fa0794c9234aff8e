/*
 * Holds the puzzle event as the server last described it and carries out what the player does in
 * it. Login data, refreshes, unlocked pieces and collected rewards all end in
 * PuzzleController.Take, which replaces the whole event, resolves its assets, renews the reminders
 * and raises Changed; nothing is altered locally in advance. Times are counted from the moment of
 * the last Take. What the player has already looked at is kept apart in DuzuCache and holds for
 * one event only.
 */
using Vantor;

namespace Duzu;

/// <summary>The names of an event's pictures, which came later than this version of the game.</summary>
public sealed class PuzzleAssetConfig : LocalizeFeatureAsset
{
    /// <summary>A text.</summary>
    public string titleTextToken = "";
    /// <summary>Texts, by the puzzle.</summary>
    public Dictionary<string, string> pageTokens = [];
}

/// <summary>
/// The base class is given the puzzles' ids, which are the keys of the page texts.
/// </summary>
public sealed class PuzzleAssets() : EventAssets<PuzzleAssetConfig>("puzzle", config => config.pageTokens.Keys)
{
    public string EventNameToken => Config?.titleTextToken ?? "PUZZLE_TITLE";
    /// <summary>
    /// Empty while the config isn't there or doesn't name this picture.
    /// </summary>
    public string NameTokenOf(PuzzlePage page) => Config?.pageTokens.GetValueOrDefault(page.id) ?? "";
}

/// <summary>What the player has seen of an event's puzzles on this device.</summary>
public sealed class PuzzleSeen
{
    /// <summary>Which event's.</summary>
    public string puzzle = "";
    public bool intro;
    /// <summary>Whole pictures that were looked at.</summary>
    public List<string> pages = [];
}

public static partial class DuzuCache
{
    public static PuzzleSeen? PuzzleSeen { get => puzzleSeen_.Value; set => puzzleSeen_.Value = value; }
    private static readonly CacheValue<PuzzleSeen?> puzzleSeen_ = Record<PuzzleSeen>(PerPlayer("tw:t:puzzle_seen"));
}

/// <summary>Pictures under pieces, which tokens from online games take away, as the server has last told them.</summary>
public sealed class PuzzleController : AbstractController<PuzzleController>
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;

    /// <summary>
    /// The function goes through Instance because a field initializer can't refer to the object
    /// being made.
    /// </summary>
    private readonly LeftRewards<PuzzleAnswer> left_ = new("/vantor/puzzleMania/grantLeft", answer => Instance.Take(answer.puzzle));
    /// <summary>
    /// Device time in milliseconds at which Event arrived; it must be set together with Event, or
    /// Left would count from the wrong moment.
    /// </summary>
    private long toldAt_;
    /// <summary>
    /// Keeps FollowTime from sending another request while a refresh is under way.
    /// </summary>
    private bool isAsking_;

    public PuzzleInfo Event { get; private set; } = new();
    public PuzzleAssets Assets { get; } = new();
    public event Action? Changed;

    protected override void Initialize() => Schedule(FollowTime, Beat, Beat);

    /// <summary>
    /// With changesIn at 10,000 and 4 seconds gone since the answer, 6,000 is left; it stops at 0.
    /// </summary>
    private long Left => Math.Max(0, Event.changesIn - (Utils.MillisecondsNow() - toldAt_));
    public long SecondsLeft => Left / 1000;
    public bool IsFeatureActiveAndEligible => Event.id.Length > 0 && Left > 0;

    /// <summary>The next whole picture that hasn't paid yet.</summary>
    public PuzzlePage? NextReady => Array.Find(Event.pages, page => page is { IsCompleted: true, hasCollected: false });
    /// <summary>
    /// The reward for the whole event, which is collected separately from those of the pictures.
    /// </summary>
    private bool IsAllReady => Event is { IsCompleted: true, hasCollected: false };
    /// <summary>
    /// Two whole pictures not yet collected and the event's own reward waiting make 3.
    /// </summary>
    public int ReadyCount => Event.pages.Count(page => page is { IsCompleted: true, hasCollected: false }) + (IsAllReady ? 1 : 0);
    /// <summary>
    /// Without a current picture the comparison with true gives false.
    /// </summary>
    public bool CanRevealAnyPiece => Event.Current?.HasRevealablePiece(Event.tokens) == true;

    internal static void Count(string counter, string phylum, string place, string detail = "") => TW.StatsController.CountV2(counter, 1, "puzzle", phylum, place, detail, $"puzzle_{Instance.Event.id}");

    public void Take(PuzzleInfo puzzle)
    {
        // Tokens are compared only within the same event: from 3 to 5 is 2 won, while a new event,
        // or the first data after the start, counts as 0. Paying for a piece gives a negative
        // number and so no animation.
        var won = puzzle.id == Event.id ? puzzle.tokens - Event.tokens : 0;
        (Event, toldAt_) = (puzzle, Utils.MillisecondsNow());
        if (won > 0) ActionController.Instance.RunActionOnCondition(ActionInitiateFlyIconToTarget.Create("puzzle", "Art/puzzle-token"), LobbyAction.IsLobbyFree);
        // The assets may be ready only later, so listeners are told again then; the call at the
        // end of this method covers the data itself.
        Assets.Resolve(puzzle.bundle, puzzle.version, puzzle.crc, () => Log.Tell(Changed));
        Remind();
        left_.Offer(puzzle.left, "PUZZLE_TITLE");
        Log.Tell(Changed);
    }

    private void Remind()
    {
        // Once the event is over or every picture is whole, both reminders get 0 instead of a
        // time. The one about tokens also needs a piece that they can pay for.
        var isOpen = IsFeatureActiveAndEligible && !Event.IsCompleted;
        _TWSDK.NotificationHelper.Remind("MPM_tokens_sitting_reminder", "PUZZLE_TITLE", "PUZZLE_REMIND_TOKENS", isOpen && CanRevealAnyPiece ? _TWSDK.NotificationHelper.UntilPolite(86_400) : 0, "puzzle");
        _TWSDK.NotificationHelper.RemindOfLastDay("MPM_event_end_reminder", "PUZZLE_TITLE", isOpen ? SecondsLeft : 0, "puzzle");
    }

    private void FollowTime()
    {
        // Asks for new data when the time has run out. If that fails, Left is still 0 and the next
        // beat tries again, five seconds later.
        if (Left == 0 && Event.games > 0 && !isAsking_ && !NetworkController.Instance.IsUserOffline()) Log.Watch(Refresh());
    }

    public async Task Refresh()
    {
        isAsking_ = true;
        try
        {
            if (await Server.Call<PuzzleAnswer>("/vantor/puzzleMania") is { Success: true } answer) Take(answer.Payload!.puzzle);
        }
        finally { isAsking_ = false; }
    }

    /// <summary>Takes a piece off the picture in play.</summary>
    public async Task UnlockCard(PuzzlePage page, int piece)
    {
        // Counted before the request, so the number of tokens is the one before paying. The piece
        // must be a valid index into the page's costs.
        Count("button", "piece_unlock", "puzzle_board", $"{page.id}-{piece}_{page.costs[piece]}_{Event.tokens}");
        var answer = await Server.Call<PuzzleAnswer>("/vantor/puzzleMania/unlockCard", new UnlockPuzzleCard { fid = Event.id, page = page.id, piece = piece });
        // The piece comes off only through the server's answer; a refusal is explained and leaves
        // the event as it was.
        if (answer.Success) Take(answer.Payload!.puzzle);
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
    }

    /// <summary>Lets the player collect what is ready: picture by picture, and then what there is for all of them.</summary>
    public void OfferReward()
    {
        // One reward at a time, the pictures before the event's own. With nothing ready no popup
        // appears.
        if (NextReady is { } page) Offer(page.id, page.reward, "reward_collect_puzzle", Assets.NameTokenOf(page), "PUZZLE_DONE", new() { ["NUM"] = $"{Event.CompletedPages}", ["ALL"] = $"{Event.pages.Length}" });
        else if (IsAllReady) Offer("", Event.reward, "reward_collect_grand", Assets.EventNameToken, "PUZZLE_ALL_DONE", []);
    }

    /// <summary>
    /// An empty page stands for the reward of the whole event, both in the request and in the
    /// statistics.
    /// </summary>
    private void Offer(string page, JSONNode reward, string kind, string title, string text, Dictionary<string, string> words)
    {
        Count("popup", "show", kind, page);
        ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(reward), new() { titleToken = title, descriptionToken = text, descriptionArgs = words }, async button =>
        {
            // Without an answer nothing was collected, so neither the count nor the event changes.
            if (await Claim.Take<PuzzleAnswer>(button, "/vantor/puzzleMania/grantReward", new CollectPuzzle { fid = Event.id, page = page }) is not { } answer) return;
            Count("button", kind, "", page);
            Take(answer.puzzle);
        }).RunAction();
    }

    /// <summary>
    /// A record of another event is treated as if there were none, so a new event begins unseen.
    /// The fresh record isn't stored until Keep writes it.
    /// </summary>
    private PuzzleSeen Seen => DuzuCache.PuzzleSeen is { } seen && seen.puzzle == Event.id ? seen : new() { puzzle = Event.id };

    /// <summary>
    /// Seen may return a new object, so the change has to be assigned back to the cache to be kept.
    /// </summary>
    private void Keep(Action<PuzzleSeen> change)
    {
        var seen = Seen;
        change(seen);
        DuzuCache.PuzzleSeen = seen;
    }

    public bool HasSeenIntro => Seen.intro;
    public void SeeIntro() => Keep(seen => seen.intro = true);
    /// <summary>
    /// A picture is new from the time it is whole until it has been marked as seen; an unfinished
    /// one isn't.
    /// </summary>
    public bool IsNew(PuzzlePage page) => page.IsCompleted && !Seen.pages.Contains(page.id);
    public void MarkPuzzleSeen(PuzzlePage page) => Keep(seen => seen.pages.Add(page.id));

    public void ShowPuzzlePopup()
    {
        // The event can end while its entry is still on the screen, so the time is checked again
        // on the click.
        if (IsFeatureActiveAndEligible) ActionShowPopup.Create(POPUPS.PUZZLE_POPUP).RunAction();
        else Toast.Show("PUZZLE_IS_OVER");
    }

    /// <summary>A friend has finished a picture of the event that the player is in, too.</summary>
    internal void OnFriendsPuzzle(PuzzleNews news)
    {
        // News of another event, or of a picture that this one doesn't have, is dropped, as there
        // would be no name to show.
        if (news.fid != Event.id || Array.Find(Event.pages, page => page.id == news.page) is not { } page) return;
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "friend_puzzle", Pid = news.pid, Token = "FRIEND_PUZZLE", Args = { ["PICTURE"] = LanguageManager.Instance.GetText(Assets.NameTokenOf(page)) }, Seconds = 6,
        });
    }
}

public static partial class RouterMessages
{
    /// <summary>
    /// The field exists for its initializer, which registers the handler when the class is
    /// initialized.
    /// </summary>
    public static readonly bool FriendsPuzzles = Hear<PuzzleNews>(news => PuzzleController.Instance.OnFriendsPuzzle(news));
}

public static partial class LoginSteps
{
    /// <summary>
    /// Login data takes the same way as every later answer, so reminders and leftover rewards are
    /// dealt with at login too.
    /// </summary>
    public static readonly bool Puzzle = Told<PuzzleInfo>("puzzle", puzzle => PuzzleController.Instance.Take(puzzle));
}
