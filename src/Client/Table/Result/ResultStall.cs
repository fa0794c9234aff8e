/*
 * Turns what a finished game brought into rows of cells, with up to two cards beside them, and
 * plays their arrival. Lay clears the stall, copies a cell for each thing, creates the cards and
 * shares out the widths; the cells stay hidden until Arrive, a coroutine, reveals them in list
 * order. Each cell runs its own drop and stamps, and the stall waits for it before the next. Hurry
 * can come at any moment: it sets a flag that the waiting cells read through a delegate, and
 * completes the tweens already running.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Shows what a game has brought besides its prize, and above it what can be done about it. Everything has a place of its own.</summary>
public sealed class ResultStall : Component
{
    /// <summary>
    /// Applied by FinishedGame.Lay, not here. In a narrow window seven things stand as four on the
    /// first plank and three on the second.
    /// </summary>
    internal const int Most = 7;
    private const int OnFirstPlank = 4, MostNotes = 2;
    private const float WidestCell = 384, Gap = .25f;

    [Bound] private ResultCell Cell = null!;
    [Bound] private SceneObject Notes = null!;
    [Bound] private SceneObject[] Planks = null!;
    private readonly List<ResultCell> cells_ = [];
    private readonly List<SceneObject> notes_ = [];
    private bool isBroad_, isHurried_;

    /// <summary>Whether everything has its place on the stall: from now on nothing moves aside.</summary>
    internal bool IsLaid { get; private set; }
    internal bool HasThings => cells_.Count > 0;
    internal bool HasNotes => notes_.Count > 0;
    /// <summary>
    /// Five things in a narrow window need two planks, four need one; a broad window keeps any
    /// number on the first.
    /// </summary>
    internal bool HasTwoPlanks => !isBroad_ && cells_.Count > OnFirstPlank;
    internal Frame NotesFrame => Notes.Frame;
    internal IReadOnlyList<SceneObject> PlankObjects => Planks;

    protected override void OnDisabled() => Clear();

    /// <summary>
    /// Leaves isBroad_ as it is, so the next Lay arranges for the width last told.
    /// </summary>
    public void Clear()
    {
        foreach (var cell in cells_) cell.Object.Destroy();
        foreach (var note in notes_) note.Destroy();
        cells_.Clear();
        notes_.Clear();
        IsLaid = isHurried_ = false;
    }

    /// <summary>
    /// Keeps the order it is given and drops notes after the second, so the caller must sort both
    /// lists first.
    /// </summary>
    public void Lay(IReadOnlyList<ResultThing> things, IReadOnlyList<ResultNote> notes)
    {
        Clear();
        IsLaid = true;
        foreach (var thing in things)
        {
            // Every copy starts on the first plank; Arrange moves those from the fifth on if there
            // are two.
            var cell = Views.Copy(Cell, Planks[0]);
            cell.Show(thing);
            cells_.Add(cell);
        }
        foreach (var note in notes.Take(MostNotes))
        {
            var card = Views.Create(note.View, Notes);
            notes_.Add(card);
            note.Fill?.Invoke(card);
        }
        // A single card has room for its words.
        foreach (var card in notes_) card.GetComponentInChildren<Looks>(true)?.Set("alone", notes_.Count == 1);
        Arrange();
    }

    internal void Arrange(bool isBroad)
    {
        if (isBroad == isBroad_) return;
        isBroad_ = isBroad;
        Arrange();
    }

    private void Arrange()
    {
        for (var i = 0; i < cells_.Count; i++)
            if (Planks[HasTwoPlanks && i >= OnFirstPlank ? 1 : 0] is var plank && cells_[i].Object.Parent != plank) cells_[i].Object.SetParent(plank, false);
        foreach (var plank in Planks)
        {
            // Keeps the order of cells_, so cells[0] is the plank's first and goes without a line.
            // On an empty plank the loop below doesn't run, and nothing is divided by zero.
            var cells = cells_.Where(cell => cell.Object.Parent == plank).ToArray();
            // On a plank 1000 wide, four cells get 250 each; two would get 500 and are held to
            // 384.
            foreach (var cell in cells) cell.Stand(Math.Min(WidestCell, plank.Frame.Width / cells.Length), cell == cells[0]);
        }
    }

    /// <summary>Arranges all anew in a window of another width.</summary>
    protected override void OnRectChanged() => Arrange();

    /// <summary>Brings the things onto the stall, one after the other.</summary>
    public IEnumerator Arrive()
    {
        foreach (var card in notes_) Utils.PunchScale(card, .04f, .3f);
        // Goes through a copy, because Clear may empty the list while this waits; the check below
        // then ends the routine.
        foreach (var cell in cells_.ToArray())
        {
            if (!cell.Exists()) yield break;
            yield return cell.Arrive(() => isHurried_);
            if (!isHurried_) yield return Wait.Seconds(Gap);
        }
    }

    /// <summary>Ends what moves: the player has seen enough of it.</summary>
    public void Hurry()
    {
        // Set before the tweens are completed, so that a cell which goes on afterwards skips its
        // remaining animation.
        isHurried_ = true;
        foreach (var cell in cells_) cell.Hurry();
    }
}

/// <summary>Something that a game has brought, as it stands on the <see cref="ResultStall"/>.</summary>
public sealed class ResultCell : Component
{
    private const float Falls = .3f, From = 140, StampFrom = 2, StampTime = .14f;

    [Bound] private Picture Face = null!, Sign = null!;
    [Bound] private Frame Shadow = null!;
    [Bound] private SceneObject Glow = null!, Line = null!, Numbers = null!, Rise = null!, Faces = null!;
    [Bound] private Label Title = null!, Number = null!, RiseText = null!, Word = null!;
    [Bound] private Looks Stamp = null!;
    private readonly List<Looks> stamps_ = [];
    private ResultThing thing_ = new(0, "", "", "");

    /// <summary>The thing's picture, or the view in its place.</summary>
    public SceneObject Shown { get; private set; } = null!;

    /// <summary>
    /// Expects a fresh copy, since stamps are added to those already there and a hidden Face isn't
    /// shown again.
    /// </summary>
    internal void Show(ResultThing thing)
    {
        thing_ = thing;
        (Number.Text, Title.Text) = (thing.Number, thing.Title);
        Word.UpdateTokenAndRefresh(thing.Word);
        Sign.Object.SetActive(thing.Sign.Length > 0);
        if (thing.Sign.Length > 0) Sign.Art = thing.Sign;
        Rise.SetActive(thing.Rise > 0);
        RiseText.Text = Utils.GetLocaleNumber(thing.Rise);
        Glow.SetActive(thing.Title.Length > 0);
        Shown = Face.Object;
        if (thing.View.Length > 0)
        {
            Face.Object.SetActive(false);
            Shown = Views.Create(thing.View, Faces);
            Shown.SiblingIndex = 0;
        }
        else Face.Art = thing.Art;
        foreach (var (text, isBoosted) in thing.Stamps)
        {
            var stamp = Views.Copy(Stamp, Faces);
            stamp.Object.GetComponentInChildren<Label>(true)!.Text = text;
            stamp.Set("boosted", isBoosted);
            // Invisible until Arrive gives each stamp its size in turn.
            stamp.Frame.Scale = default;
            stamps_.Add(stamp);
        }
        GetComponent<Button>()!.Interactable = thing.Pressed != null;
        // The thing falls to its place when it's its turn.
        Faces.Frame.Scale = default;
        Numbers.SetActive(false);
    }

    /// <summary>Keeps the shadow below the thing.</summary>
    protected override void OnFrame() => Shadow.Position = Shadow.Position with { X = Shown.Frame.WorldBounds.Center.X };

    private void OnPressed() => thing_.Pressed?.Invoke(this);

    internal void Stand(float width, bool isFirst)
    {
        Frame.Width = width;
        Line.SetActive(!isFirst);
    }

    internal void Hurry()
    {
        // Completing puts the picture at its resting place instead of leaving it in mid-fall.
        Tweens.Kill(Faces.Frame, complete: true);
        foreach (var stamp in stamps_) Tweens.Kill(stamp.Frame, complete: true);
    }

    internal IEnumerator Arrive(Func<bool> isHurried)
    {
        // The resting place must be read before the picture is lifted by From, or it would have
        // nowhere to return to.
        var (faces, rests) = (Faces.Frame, Faces.Frame.AnchoredPosition);
        faces.Scale = Vector2.One;
        Numbers.SetActive(true);
        if (!isHurried())
        {
            faces.AnchoredPosition = rests + new Vector2(0, From);
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_DROP_RESULT_SCREEN, SOUNDPOOL.COMMON);
            yield return faces.MoveAnchored(rests, Falls).Ease(Ease.InQuad).CompleteWhenStopped();
            // The cell may have been destroyed during the wait.
            if (!this.Exists()) yield break;
        }
        Utils.PunchScale(Shown, .12f, .25f);
        foreach (var stamp in stamps_)
        {
            // Asked anew for each stamp: after a Hurry the remaining ones appear at full size,
            // without sound or wait.
            stamp.Frame.Scale = new(isHurried() ? 1 : StampFrom);
            if (isHurried()) continue;
            yield return stamp.Frame.Scale(1, StampTime).Ease(Ease.InQuad).CompleteWhenStopped();
            if (!this.Exists()) yield break;
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            Utils.PunchScale(Number.Object, .2f, .25f);
        }
        // Runs after a Hurry too. FinishedGame marks the thing as seen here, so one whose cell
        // never gets this far is told by TellRest. A returned routine holds up the next cell; null
        // doesn't.
        if (thing_.Arrived?.Invoke(this) is { } more) yield return more;
    }
}
