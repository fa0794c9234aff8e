using System.Numerics;

namespace Engine;

public enum TextKind { Any, Digits, Letters, Password }

/// <summary>One line of text that can be written.</summary>
public class TextField : Control, IPointerClick, IDraggable, IKeyboard
{
    private string text_ = "";
    private int caret_, anchor_;
    private float shift_;
    private double blinkStart_;

    [Bound] public Label Label { get; set; } = null!;
    [Bound(Optional = true)] public Label? Placeholder { get; set; }
    [Bound] public Frame Caret { get; set; } = null!;
    [Bound(Optional = true)] public Frame? Selection { get; set; }

    /// <summary>How many characters it takes; 0 for any number.</summary>
    public int Limit { get; set; }
    public TextKind Kind { get; set; }
    /// <summary>Further say in what may be written.</summary>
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
            if (text_ != before && Changed != null) Log.Guard(() => Changed(text_));
        }
    }

    public void SetSilently(string? value)
    {
        text_ = Clean(value ?? "", Limit);
        caret_ = anchor_ = Math.Min(caret_, text_.Length);
        Show();
    }

    public bool HasFocus => IsRunning && Stage.Pointers.Focus == this;

    public void Focus()
    {
        if (!IsInteractable) return;
        Stage.Pointers.Focus = this;
    }

    /// <summary>What is marked, from and to.</summary>
    private (int From, int To) Marked => (Math.Min(caret_, anchor_), Math.Max(caret_, anchor_));
    private string MarkedText => text_[Marked.From..Marked.To];

    private string Clean(string text, int room)
    {
        var kept = new System.Text.StringBuilder();
        foreach (var c in text)
        {
            if (char.IsControl(c) || Kind == TextKind.Digits && !char.IsAsciiDigit(c) || Kind == TextKind.Letters && !char.IsLetterOrDigit(c) || Allows?.Invoke(c) == false) continue;
            if (Limit > 0 && kept.Length >= room) break;
            kept.Append(c);
        }
        // Half a pair isn't a character.
        if (kept.Length > 0 && char.IsHighSurrogate(kept[^1])) kept.Length--;
        return kept.ToString();
    }

    private void Replace(int from, int to, string with)
    {
        with = Clean(with, Limit - text_.Length + to - from);
        var next = text_[..from] + with + text_[to..];
        caret_ = anchor_ = from + with.Length;
        var isNew = next != text_;
        text_ = next;
        Show();
        if (isNew && Changed != null) Log.Guard(() => Changed(text_));
    }

    public void OnText(string text) => Replace(Marked.From, Marked.To, text);

    public void OnKey(KeyInput key)
    {
        var (from, to) = Marked;
        switch (key)
        {
            case { Control: true, Key: Key.A }: (anchor_, caret_) = (0, text_.Length); break;
            case { Control: true, Key: Key.C or Key.X } when from < to && Kind != TextKind.Password:
                Application.Clipboard = MarkedText;
                if (key.Key == Key.X) Replace(from, to, "");
                break;
            case { Control: true, Key: Key.V }: Replace(from, to, Application.Clipboard); break;
            case { Key: Key.Backspace }: Replace(from == to ? Step(from, -1) : from, to, ""); break;
            case { Key: Key.Delete }: Replace(from, from == to ? Step(to, 1) : to, ""); break;
            case { Key: Key.Left }: Move(from < to && !key.Shift ? from : Step(caret_, -1), key.Shift); break;
            case { Key: Key.Right }: Move(from < to && !key.Shift ? to : Step(caret_, 1), key.Shift); break;
            case { Key: Key.Home }: Move(0, key.Shift); break;
            case { Key: Key.End }: Move(text_.Length, key.Shift); break;
            case { Key: Key.Enter }:
                if (Submitted != null) Log.Guard(() => Submitted(text_));
                break;
        }
        Show();
    }

    private int Step(int from, int by)
    {
        var next = Math.Clamp(from + by, 0, text_.Length);
        return next > 0 && next < text_.Length && char.IsLowSurrogate(text_[next]) ? Math.Clamp(next + by, 0, text_.Length) : next;
    }

    private void Move(int to, bool mark)
    {
        caret_ = to;
        if (!mark) anchor_ = to;
    }

    public virtual void OnFocus(bool focused)
    {
        GetComponent<Looks>()?.Set("focused", focused);
        if (focused) (anchor_, caret_) = (text_.Length, text_.Length);
        Show();
        if (Focused != null) Log.Guard(() => Focused(focused));
    }

    public override void OnPointerDown(Touch touch)
    {
        base.OnPointerDown(touch);
        if (HasFocus) Move(IndexAt(touch.Position), false);
        Show();
    }

    public void OnPointerClick(Touch touch)
    {
        if (HasFocus) return;
        Focus();
        if (HasFocus) Move(IndexAt(touch.Position), false);
        Show();
    }

    public bool AcceptsDrag(Vector2 direction) => HasFocus && MathF.Abs(direction.X) > MathF.Abs(direction.Y);
    public void OnDragBegin(Touch touch) { }
    public void OnDragEnd(Touch touch) { }

    public void OnDrag(Touch touch)
    {
        Move(IndexAt(touch.Position), true);
        Show();
    }

    private int IndexAt(Vector2 world)
    {
        var x = Label.Frame.ToLocal(world).X - Label.Frame.Box.X;
        var best = 0;
        for (var i = 1; i <= text_.Length; i++)
            if (MathF.Abs(Label.CaretX(i) - x) < MathF.Abs(Label.CaretX(best) - x)) best = i;
        return best;
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        (Label.IsRich, Label.Wraps, Label.Align) = (false, false, TextAlign.Left);
        Show();
    }

    protected internal override void OnDisabled()
    {
        if (Stage.Pointers.Focus == this) Stage.Pointers.Focus = null;
        base.OnDisabled();
    }

    protected internal override void OnFrame()
    {
        if (!HasFocus) return;
        Caret.Object.SetActive((Clock.RealTime - blinkStart_) % 1 < .5);
    }

    private void Show()
    {
        if (!IsRunning) return;
        Label.Text = Kind == TextKind.Password ? new string('•', text_.Length) : text_;
        Placeholder?.Object.SetActive(text_.Length == 0);
        blinkStart_ = Clock.RealTime;
        Caret.Object.SetActive(HasFocus);
        var (from, to) = Marked;
        Selection?.Object.SetActive(HasFocus && from < to);
        if (!HasFocus) { Shift(0); return; }

        // The caret stays in sight in a text longer than the field.
        var room = Label.Frame.Parent!.Width;
        var caret = Label.CaretX(caret_);
        var end = Label.CaretX(text_.Length);
        Shift(Math.Clamp(shift_, Math.Max(0, caret - room + 8), Math.Max(0, Math.Min(caret, end - room + 8))));
        Caret.AnchoredPosition = new(caret - shift_, Caret.AnchoredPosition.Y);
        if (Selection == null) return;
        var start = Label.CaretX(from);
        Selection.AnchoredPosition = new(start - shift_, Selection.AnchoredPosition.Y);
        Selection.SizeDelta = new(Label.CaretX(to) - start, Selection.SizeDelta.Y);
    }

    private void Shift(float by)
    {
        shift_ = by;
        Label.Frame.AnchoredPosition = new(-by, Label.Frame.AnchoredPosition.Y);
    }
}
