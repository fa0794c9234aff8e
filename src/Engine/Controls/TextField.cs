/*
 * Keeps an editable text with a caret and a marked part, drawn through a label and a few frames.
 * Typed and pasted text and erasing keys go through Replace, which cleans the new part, moves the
 * caret, shows the result and tells of a change; SetSilently cleans the whole value instead. Arrow
 * keys, presses and drags only move caret_ and anchor_, and need Show to be seen. Show writes the
 * label, scrolls it by shift_ and then places the caret and marks, which read that shift.
 */
using System.Globalization;
using System.Numerics;

namespace Engine;

public enum TextKind { Any, Digits, Letters, Password }

/// <summary>Text that can be written: one line, or several.</summary>
public class TextField : Control, IPointerClick, IDraggable
{
    private string text_ = "";
    /// <summary>
    /// Indexes into text_, from 0 to its length. They are equal when nothing is marked; while
    /// marking, anchor_ stays and caret_ moves, so either may be the smaller.
    /// </summary>
    private int caret_, anchor_;
    /// <summary>
    /// How far the text is scrolled: X to the right, Y downwards. Change it through Shift, which
    /// moves the label with it.
    /// </summary>
    private Vector2 shift_;
    private readonly List<Frame> marks_ = [];
    private double blinkStart_;

    [Bound] public Label Label { get; set; } = null!;
    [Bound(Optional = true)] public Label? Placeholder { get; set; }
    [Bound] public Frame Caret { get; set; } = null!;
    [Bound(Optional = true)] public Frame? Selection { get; set; }

    /// <summary>Whether Enter begins a new line, and long lines wrap.</summary>
    public bool HasLines { get; set; }
    /// <summary>The most characters that the field takes; 0 for any number.</summary>
    public int Limit { get; set; }
    public TextKind Kind { get; set; }
    /// <summary>Says which characters may be written, of those that <see cref="Kind"/> allows.</summary>
    public Func<char, bool>? Allows { get; set; }

    public event Action<string>? Changed;
    /// <summary>Enter was pressed.</summary>
    public event Action<string>? Submitted;
    public event Action<bool>? Focused;

    public string Text
    {
        get => text_;
        set
        {
            var before = text_;
            SetSilently(value);
            if (text_ != before) Log.Tell(Changed, text_);
        }
    }

    public void SetSilently(string? value)
    {
        text_ = Clean(value ?? "", Limit);
        // The caret keeps its place as far as the new text reaches, and the marking is dropped,
        // since its indexes belonged to the old text.
        caret_ = anchor_ = Math.Min(caret_, text_.Length);
        Show();
    }

    /// <summary>The indexes at which the marked text begins and ends.</summary>
    private (int From, int To) Marked => (Math.Min(caret_, anchor_), Math.Max(caret_, anchor_));
    private string MarkedText => text_[Marked.From..Marked.To];

    private string Clean(string text, int room)
    {
        var kept = new System.Text.StringBuilder();
        foreach (var c in text)
        {
            // Characters that aren't allowed are skipped before the room is checked, so they take
            // none of it: "12a3" in a digits field with room for 3 gives "123".
            if (char.IsControl(c) && !(HasLines && c == '\n') || Kind == TextKind.Digits && !char.IsAsciiDigit(c)
                || Kind == TextKind.Letters && !char.IsLetterOrDigit(c) || Allows?.Invoke(c) == false)
                continue;
            if (Limit > 0 && kept.Length >= room) break;
            kept.Append(c);
        }
        // Half a pair isn't a character.
        if (kept.Length > 0 && char.IsHighSurrogate(kept[^1])) kept.Length--;
        return kept.ToString();
    }

    private void Replace(int from, int to, string with)
    {
        // The room is what the limit leaves once the marked part is gone: with a limit of 10 and 3
        // of 8 characters marked, 5 may come in.
        with = Clean(with, Limit - text_.Length + to - from);
        var next = text_[..from] + with + text_[to..];
        caret_ = anchor_ = from + with.Length;
        var isNew = next != text_;
        text_ = next;
        Show();
        if (isNew) Log.Tell(Changed, text_);
    }

    public override void OnText(string text) => Replace(Marked.From, Marked.To, text);

    public override bool OnKey(KeyInput key)
    {
        var (from, to) = Marked;
        switch (key)
        {
            case { Control: true, Key: Key.A }: (anchor_, caret_) = (0, text_.Length); break;
            // In a password field this case doesn't match, so copying and cutting leave the
            // clipboard alone.
            case { Control: true, Key: Key.C or Key.X } when from < to && Kind != TextKind.Password:
                Application.Clipboard = MarkedText;
                if (key.Key == Key.X) Replace(from, to, "");
                break;
            case { Control: true, Key: Key.V }: Replace(from, to, Application.Clipboard); break;
            case { Key: Key.Backspace }: Replace(from == to ? Before(from) : from, to, ""); break;
            case { Key: Key.Delete }: Replace(from, from == to ? Step(to, 1) : to, ""); break;
            case { Key: Key.Left or Key.Right }:
                var goesOn = (key.Key == Key.Right) != Label.RightToLeft;
                // Without Shift, a marking collapses to its end on that side: with 2 to 5 marked,
                // forwards goes to 5 and back goes to 2.
                Move(from < to && !key.Shift ? goesOn ? to : from : Step(caret_, goesOn ? 1 : -1), key.Shift);
                break;
            case { Key: Key.Home }: Move(0, key.Shift); break;
            case { Key: Key.End }: Move(text_.Length, key.Shift); break;
            case { Key: Key.Up or Key.Down } when HasLines:
                var here = Label.CaretPlace(caret_);
                Move(IndexAt(here + new Vector2(0, (key.Key == Key.Up ? -1 : 1) * LineHeight)), key.Shift);
                break;
            case { Key: Key.Enter } when HasLines: Replace(from, to, "\n"); break;
            case { Key: Key.Enter }:
                Log.Tell(Submitted, text_);
                break;
        }
        Show();
        return true;
    }

    /// <summary>The next place for the caret, forwards or back. A letter with its marks, or an emoji of several parts, is passed at once.</summary>
    private int Step(int from, int by)
    {
        var (before, after) = (0, 0);
        // Walks from the start, as letters are measured one after another. With an "e" and its
        // separate accent at 1 to 3, a step forwards from 1 gives 3, and one back from 3 gives 1.
        while (after < text_.Length && (by > 0 ? after <= from : after < from)) (before, after) = (after, after + StringInfo.GetNextTextElementLength(
            text_, after));
        return by > 0 ? after : before;
    }

    /// <summary>From where Backspace erases: marks go one by one, as they were written, and an emoji as a whole.</summary>
    private int Before(int from)
    {
        var letter = Step(from, -1);
        // Erasing one char of a surrogate pair would leave broken text, so a letter that holds one
        // goes whole. At index 0 nothing is erased.
        return text_.AsSpan(letter, from - letter).ContainsAnyInRange('\ud800', '\udfff') ? letter : Math.Max(0, from - 1);
    }

    private void Move(int to, bool mark)
    {
        caret_ = to;
        if (!mark) anchor_ = to;
    }

    public override void OnFocus(bool focused)
    {
        GetComponent<Looks>()?.Set("focused", focused);
        if (focused) (anchor_, caret_) = (text_.Length, text_.Length);
        Show();
        Log.Tell(Focused, focused);
    }

    public override void OnPointerDown(Touch touch)
    {
        base.OnPointerDown(touch);
        if (HasFocus) Move(IndexUnder(touch.Position), false);
        Show();
    }

    public void OnPointerClick(Touch touch)
    {
        if (HasFocus) return;
        Focus();
        // Comes after Focus, because OnFocus puts the caret at the end of the text. HasFocus is
        // asked again, as the place counts only if the field got the focus.
        if (HasFocus) Move(IndexUnder(touch.Position), false);
        Show();
    }

    public override PointerShape ShapeAt(Vector2 world) => IsInteractable ? PointerShape.Text : PointerShape.Arrow;

    public bool AcceptsDrag(Vector2 direction) => HasFocus && MathF.Abs(direction.X) > MathF.Abs(direction.Y);
    public void OnDragBegin(Touch touch) { }
    public void OnDragEnd(Touch touch) { }

    public void OnDrag(Touch touch)
    {
        Move(IndexUnder(touch.Position), true);
        Show();
    }

    private float LineHeight => Label.LineHeight > 0 ? Label.LineHeight : Label.FontSize * 1.25f;

    private int IndexUnder(Vector2 world)
    {
        var local = Label.Frame.ToLocal(world);
        var box = Label.Frame.Box;
        // The frame's Y grows upwards, the text's downwards from the top. Half a line is taken off
        // to compare with line tops: with lines of 20, a press 30 below the top gives 20.
        return IndexAt(new(local.X - box.X, box.Top - local.Y - LineHeight / 2));
    }

    /// <summary>The place for a caret that is nearest to a point of the text: first the line, then the letter.</summary>
    private int IndexAt(Vector2 point)
    {
        var (best, distance) = (0, float.MaxValue);
        for (var i = 0; ; i = Step(i, 1))
        {
            var place = Label.CaretPlace(i);
            var off = MathF.Abs(place.X - point.X) + (HasLines ? MathF.Abs(place.Y - point.Y) * 1000 : 0);
            if (off < distance) (best, distance) = (i, off);
            if (i == text_.Length) break;
        }
        return best;
    }

    /// <summary>
    /// Wraps and anchors the label by HasLines as it is at this moment, so HasLines has to be set
    /// before.
    /// </summary>
    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        // Its text says which way it runs.
        Label.Frame.Parent!.KeepsSides = true;
        (Label.IsRich, Label.Wraps, Label.Align) = (false, HasLines, TextAlign.Start);
        if (HasLines) Label.Anchor = TextAnchor.Top;
        Show();
    }

    /// <summary>Shows the text anew: before the field had its size, none fitted in.</summary>
    protected internal override void OnRectChanged() => Show();

    protected internal override void OnFrame()
    {
        if (!HasFocus) return;
        Caret.Object.SetActive((Clock.RealTime - blinkStart_) % 1 < .5);
    }

    private void Show()
    {
        // Text set before the field runs is only stored; OnEnabled shows it.
        if (!IsRunning) return;
        // One bullet for each char keeps the label's indexes equal to those of text_, which the
        // caret and the marks rely on.
        Label.Text = Kind == TextKind.Password ? new string('•', text_.Length) : text_;
        // A short Latin name stands where an Arabic reader begins, like everything around it.
        var fits = MathF.Abs(Label.CaretPlace(text_.Length).X - Label.CaretPlace(0).X) + 8 < Label.Frame.Parent!.Width;
        Label.Align = Label.RightToLeft == Texts.RightToLeft || HasLines || !fits ? TextAlign.Start : TextAlign.End;
        Placeholder?.Object.SetActive(text_.Length == 0);
        blinkStart_ = Clock.RealTime;
        Caret.Object.SetActive(HasFocus);
        foreach (var mark in marks_) mark.Object.SetActive(false);
        if (!HasFocus) { Shift(default); return; }

        // The caret stays in sight in a text larger than the field.
        var room = Label.Frame.Parent!.Size;
        var caret = Label.CaretPlace(caret_);
        // Lets least win where it exceeds most, as in a field lower than one line; Math.Clamp
        // would throw there.
        static float Within(float value, float least, float most) => Math.Max(least, Math.Min(value, most));
        if (HasLines) Shift(new(0, Math.Max(0, Within(shift_.Y, caret.Y + LineHeight - room.Y, caret.Y))));
        else
        {
            var beyond = Math.Max(0, MathF.Abs(Label.CaretPlace(text_.Length).X - Label.CaretPlace(0).X) + 8 - room.X);
            var by = Within(shift_.X, caret.X - room.X + 8, caret.X);
            // Keeps the shift within the part that sticks out: in a room of 100, a text 150 wide
            // gives at most 58. Right-to-left text sticks out on the left, so its shift is
            // negative.
            Shift(new(Label.RightToLeft ? Within(by, -beyond, 0) : Within(by, 0, beyond), 0));
        }
        Put(Caret, caret with { X = Math.Min(caret.X, shift_.X + room.X - Caret.SizeDelta.X) }, Caret.SizeDelta.X);
        Mark();
    }

    /// <summary>Puts a frame at a place in the text, in the middle of its line.</summary>
    private void Put(Frame frame, Vector2 place, float width)
    {
        (frame.AnchorMin, frame.AnchorMax, frame.Pivot) = (new(0, 1), new(0, 1), new(0, .5f));
        frame.SizeDelta = new(width, frame.SizeDelta.Y);
        frame.AnchoredPosition = new(place.X - shift_.X, shift_.Y - place.Y - LineHeight / 2);
    }

    private void Mark()
    {
        var (from, to) = Marked;
        if (Selection == null || from == to) return;
        var used = 0;
        foreach (var (place, length) in Label.Stretches(from, to))
        {
            if (used == marks_.Count) marks_.Add(used == 0 ? Selection : Selection.Object.Copy(Selection.Object.Parent).Frame);
            var mark = marks_[used++];
            // A stretch narrower than 6 is still drawn 6 wide, so that it can be seen.
            Put(mark, place, Math.Max(6, length));
            mark.Object.SetActive(true);
            mark.Object.MoveToBack();
        }
    }

    private void Shift(Vector2 by)
    {
        shift_ = by;
        Label.Frame.AnchoredPosition = new(-by.X, by.Y);
    }
}
