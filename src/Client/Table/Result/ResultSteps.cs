using System.Collections;

namespace Duzu;

/// <summary>Something that a game has brought. It stands on the stall below the places: a picture, a number, and a word.</summary>
/// <param name="Order">Its place from left to right: level 0, tokens 10, chest 20, league 30, season 40, torch 50, piggy bank 60, what was saved 70.</param>
/// <param name="Art">Its picture: "Art/chest-gold".</param>
/// <param name="Number">Its number: "+250".</param>
/// <param name="Word">The name of the text that says what it is.</param>
public sealed record ResultThing(int Order, string Art, string Number, string Word)
{
    /// <summary>The picture before the number.</summary>
    public string Sign { get; init; } = "";
    /// <summary>The text on the picture.</summary>
    public string Title { get; init; } = "";
    /// <summary>The number of places that were gained.</summary>
    public long Rise { get; init; }
    /// <summary>Stamps that say what has raised the number, such as a bet's factor; a booster's is violet.</summary>
    public List<(string Text, bool IsBoosted)> Stamps { get; init; } = [];
    /// <summary>The name of the event whose points they are, where a bet can multiply them.</summary>
    public string Event { get; init; } = "";
    /// <summary>A view that takes the place of the picture.</summary>
    public string View { get; init; } = "";
    /// <summary>Called after the thing has come to its place.</summary>
    public Func<ResultCell, IEnumerator?>? Arrived { get; init; }
    /// <summary>Called when the thing is pressed, to say why there is so much of it.</summary>
    public Action<ResultCell>? Pressed { get; init; }
    /// <summary>Called when there was no room for the thing, or the result has gone: it's told in another way.</summary>
    public Action? Missed { get; init; }
}

/// <summary>One of two cards above the stall: something that the player can do about what the game has brought, or should know.</summary>
/// <param name="Order">Its rank, of which the first two are shown: full slots 0, what is done 10, a free seat 20, what is on its way 30.</param>
/// <param name="View">The view, a "resultNote".</param>
/// <param name="Fill">Fills the view.</param>
public sealed record ResultNote(int Order, string View, Action<SceneObject>? Fill = null);

/// <summary>What a feature is told of a game whose result is shown.</summary>
public sealed class FinishedGame(WinMeta result, int myRank, ResultStall? stall = null)
{
    private const float Latest = 4, AfterAnswer = 1.5f;

    private readonly List<ResultThing> things_ = [];
    private readonly List<ResultThing> multiplied_ = [];
    private readonly List<ResultNote> notes_ = [];
    private readonly HashSet<int> seen_ = [];
    private readonly double began_ = Clock.Time;
    private double answered_ = double.MaxValue;

    private readonly string instance_ = GameController.Instance.getCurrentGameInstanceId();

    public WinMeta Result => result;
    public int MyRank => myRank;
    /// <summary>The stall; null when the player has gone on.</summary>
    internal ResultStall? Stall => stall.Exists() && stall.IsRunning ? stall : null;
    internal IReadOnlyList<ResultThing> Things => things_;
    /// <summary>Whether the player has closed the result and is still at the table. The last result then shows what this one hasn't.</summary>
    internal bool IsWatchedOn =>
        stall != null && Stall == null && GameController.Instance.IsPresent && GameController.Instance.getCurrentGameInstanceId() == instance_;
    /// <summary>Whether everything has its place on the stall. What comes later is told elsewhere.</summary>
    internal bool IsLaid { get; private set; }

    /// <summary>Notes that the server has told what the player has now.</summary>
    internal void OnReceipt(ReceiptGetResponse receipt) => answered_ = Math.Min(answered_, Clock.Time);
    internal bool IsAnswered => answered_ < double.MaxValue;
    /// <summary>
    /// Takes over what an earlier part of the game had brought, for a player who has watched the others play on. What was shown then isn't told again.
    /// </summary>
    internal void Continue(FinishedGame earlier)
    {
        if (instance_.Length == 0 || earlier.instance_ != instance_) return;
        things_.AddRange(earlier.things_);
        seen_.UnionWith(earlier.seen_);
    }

    internal bool IsLate => Clock.Time > Math.Min(began_ + Latest, answered_ + AfterAnswer);

    /// <summary>Waits until something is known, or no news can be expected any more.</summary>
    public IEnumerator Until(Func<bool> isKnown)
    {
        yield return Wait.Until(() => isKnown() || IsLate);
    }

    public void Bring(ResultThing thing)
    {
        if (IsLaid)
        {
            thing.Missed?.Invoke();
            return;
        }
        things_.RemoveAll(earlier => earlier.Order == thing.Order);
        things_.Add(thing);
    }

    /// <summary>Whether a place on the stall is taken.</summary>
    /// <param name="order">Its place on the stall.</param>
    public bool Has(int order) => things_.Exists(thing => thing.Order == order);

    /// <summary>
    /// Puts stamps beside an event's points that say what has raised them. If no feature brings these points, they get a place of their own on the stall.
    /// </summary>
    internal void Multiply(ResultThing points)
    {
        if (!IsLaid) multiplied_.Add(points);
    }

    public void Offer(ResultNote note)
    {
        if (!IsLaid) notes_.Add(note);
    }

    /// <summary>Puts all in its place on the stall, once.</summary>
    internal void Lay(ResultStall place)
    {
        IsLaid = true;
        var things = things_.ToList();
        foreach (var points in multiplied_)
        {
            var own = things.FindIndex(thing => thing.Event == points.Event);
            if (own < 0) things.Add(points);
            else things[own] = things[own] with { Stamps = [.. points.Stamps, .. things[own].Stamps], Pressed = points.Pressed };
        }
        place.Lay([.. things.OrderBy(thing => thing.Order).Take(ResultStall.Most).Select(Noted)], [.. notes_.OrderBy(note => note.Order)]);

        ResultThing Noted(ResultThing thing) => thing with
        {
            Arrived = cell =>
            {
                seen_.Add(thing.Order);
                return thing.Arrived?.Invoke(cell);
            },
        };
    }

    /// <summary>Tells in another way of everything that the stall hasn't shown.</summary>
    internal void TellRest()
    {
        IsLaid = true;
        foreach (var thing in things_.Where(thing => !seen_.Contains(thing.Order)).ToArray()) thing.Missed?.Invoke();
    }
}

/// <summary>
/// Looks for what a finished game brings besides its prize. All features look for theirs at the same time, and bring it to the <see cref="FinishedGame"/>; when
/// the server has answered everything gets its place, and comes there one after the other.
/// </summary>
public static partial class ResultSteps
{
    private const float CardsFirst = .05f;

    // Made by the first Add, whichever file it stands in.
    private static ShowSteps<FinishedGame>? steps_;
    private static readonly List<Routine> running_ = [];
    private static FinishedGame? game_;

    static ResultSteps() => PlayerSession.Ended.Add(Stop);

    public static readonly bool OfFeatures = FeatureList.Join((feature, _) => Add(feature.Show));

    internal static bool Add(Func<FinishedGame, IEnumerator?> show) => (steps_ ??= new()).Add(show);
    internal static void Remove(Func<FinishedGame, IEnumerator?> show) => steps_?.Remove(show);

    /// <summary>Begins the search, which must outlive the popup.</summary>
    public static void Run(FinishedGame game)
    {
        if (game_ is { } earlier) game.Continue(earlier);
        Stop();
        game_ = game;
        UserController.Instance.OnUserReceiptGetResponse.Add(game.OnReceipt);
        // Features note what the player has before the receipt comes, which may be in a moment.
        if (steps_ != null) Start(Show(game, [.. steps_.Ask(game)]));
    }

    private static void Stop()
    {
        foreach (var routine in running_) routine.Stop();
        running_.Clear();
        if (game_ != null) UserController.NullableInstance?.OnUserReceiptGetResponse.Remove(game_.OnReceipt);
        game_ = null;
    }

    private static void Start(IEnumerator routine) => running_.Add(ApplicationController.Instance.StartRoutine(routine));

    private static IEnumerator Show(FinishedGame game, IEnumerator[] steps)
    {
        yield return Wait.Seconds(CardsFirst);
        var open = steps.Length;
        foreach (var step in steps) Start(Find(step));
        yield return Wait.Until(() => open == 0 && (game.IsAnswered || game.Stall == null) || game.IsLate);
        // Features that waited as long say now what there is.
        yield return Wait.EndOfFrame;
        if (game.Stall is { } stall)
        {
            game.Lay(stall);
            yield return stall.Arrive();
        }
        // What opens while the scene changes goes with it.
        yield return Wait.Until(() => !game.IsWatchedOn && !SceneController.Instance.IsSwitching);
        game.TellRest();

        IEnumerator Find(IEnumerator step)
        {
            yield return step;
            open--;
        }
    }
}
