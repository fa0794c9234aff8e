/*
 * Lets the user pick one of several texts, from a list that opens at a tap or with the Up and Down
 * keys. Setting the options copies one template button until there are enough rows, and Show then
 * redraws the label and rows from the current value. Options may arrive before creation, so
 * OnCreated connects the rows made by then. Taps, row clicks, the area outside and the stage's
 * Back event all go through Open.
 */
using System.Numerics;

namespace Engine;

/// <summary>Shows one of several texts, and all of them when tapped.</summary>
public class DropDown : Control, IPointerClick
{
    private string[] options_ = [];
    private int value_;
    private Vector2 place_;
    private readonly List<SceneObject> rows_ = [];

    [Bound] public Label Label { get; set; } = null!;
    /// <summary>The list that opens at a tap; hidden until then.</summary>
    [Bound] public SceneObject List { get; set; } = null!;
    /// <summary>Copied for every option.</summary>
    [Bound] public Button Option { get; set; } = null!;
    /// <summary>Lies behind the list and closes it.</summary>
    [Bound(Optional = true)] public TouchCatcher? Outside { get; set; }

    public event Action<int>? Changed;

    public string[] Options { get => options_; set { options_ = value; Fill(); } }

    public int Value
    {
        get => value_;
        set
        {
            // Choosing the current value again tells nobody. Otherwise the new value is stored and
            // shown before Changed is raised.
            if (value_ == value) return;
            SetSilently(value);
            Log.Tell(Changed, value);
        }
    }

    public void SetSilently(int value)
    {
        value_ = value;
        Show();
    }

    public bool IsOpen => List.ActiveSelf;

    public void Open(bool open)
    {
        // A control that can't be pressed won't open, but its open list can still be closed.
        if (open && !IsInteractable) return;
        List.SetActive(open);
        IsSelected = open;
        if (open) KeepOnScreen();
    }

    /// <summary>Opens the list upwards where it would end below the screen, or moves it up as far as it must.</summary>
    private void KeepOnScreen()
    {
        // Starts from the place noted at creation, or the shifts of several openings would add up.
        List.Frame.AnchoredPosition = place_;
        Stage.Layout.Rebuild(List);
        var (rows, own) = (Option.Object.Parent!.Frame.WorldBounds, Frame.WorldBounds);
        var half = Stage.ScreenSize.Y / 2 - 16;
        if (rows.Y >= -half) return;
        // Keeps the same gap above the control: with the control from -420 to -360 and the list's
        // top at -430, its bottom goes to -350.
        var above = own.Top + own.Y - rows.Top;
        // Without room above, the list rests on the lower margin; one taller than the screen
        // aligns its top with the upper margin instead, but never moves down.
        var bottom = above + rows.Height <= half ? above : Math.Min(-half, Math.Max(rows.Y, half - rows.Height));
        List.Frame.Position += new Vector2(0, bottom - rows.Y);
    }

    public void OnPointerClick(Touch touch) => Open(!IsOpen);

    public override bool OnKey(KeyInput key)
    {
        if (key.Key is not (Key.Up or Key.Down) || options_.Length == 0) return base.OnKey(key);
        // At either end the value stays and Changed is silent, yet the key counts as used.
        Value = Math.Clamp(value_ + (key.Key == Key.Up ? -1 : 1), 0, options_.Length - 1);
        return true;
    }

    protected internal override void OnCreated()
    {
        place_ = List.Frame.AnchoredPosition;
        List.SetActive(false);
        Option.Object.SetActive(false);
        if (Outside != null) Outside.Pressed += () => Open(false);
        Stage.Pointers.Back += Close;
        // The view brought its options earlier; nobody listens to their rows yet.
        for (var i = 0; i < rows_.Count; i++) Listen(i);
        Fill();
    }

    protected internal override void OnDestroyed() => Stage.Pointers.Back -= Close;

    private bool Close()
    {
        if (!IsRunning || !IsOpen) return false;
        Open(false);
        return true;
    }

    private void Fill()
    {
        if (Option == null) return;
        // Rows are only added, so a shorter set of options leaves spare ones for later.
        while (rows_.Count < options_.Length)
        {
            rows_.Add(Option.Object.Copy(Option.Object.Parent));
            if (created_) Listen(rows_.Count - 1);
        }
        Show();
    }

    private void Listen(int row) => rows_[row].GetComponent<Button>()!.Clicked += () => { Value = row; Open(false); };

    private void Show()
    {
        if (Label == null) return;
        Label.Text = value_ >= 0 && value_ < options_.Length ? options_[value_] : "";
        Views.ShowEach(options_.Index(), rows_, (option, row) =>
        {
            var button = row.GetComponent<Button>()!;
            if (button.Label != null) button.Label.Text = option.Item;
            button.IsSelected = option.Index == value_;
        });
    }
}
