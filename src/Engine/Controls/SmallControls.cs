using System.Globalization;

namespace Engine;

/// <summary>A number in a corner; gone when it is 0.</summary>
public sealed class ReddotNotif : Component
{
    private const float DotScale = .6f;
    private int count_;
    private bool isDot_;

    [Bound(Optional = true)] public Label? Label { get; set; }
    /// <summary>The highest number that is shown: above 99 stands "99+".</summary>
    public int Most { get; set; } = 99;

    public int Count => count_;

    public void UpdateNum(int num)
    {
        count_ = num;
        if (Label != null) Label.Text = num > Most ? Most.ToString(CultureInfo.InvariantCulture) + "+" : num.ToString(CultureInfo.InvariantCulture);
        if (isDot_) Frame.Scale = new(1);
        isDot_ = false;
        Object.SetActive(num > 0);
    }

    /// <summary>Shows a small dot without a number.</summary>
    public void ShowDot()
    {
        if (isDot_) return;
        UpdateNum(0);
        isDot_ = true;
        if (Label != null) Label.Text = "";
        Frame.Scale = new(DotScale);
        Object.SetActive(true);
    }

    protected internal override void OnCreated()
    {
        if (!isDot_ && count_ == 0 && string.IsNullOrEmpty(Label?.Text)) Object.SetActive(false);
    }
}

/// <summary>Turns for as long as it is shown.</summary>
public sealed class Spinner : Component
{
    /// <summary>Degrees a second, clockwise.</summary>
    public float Speed { get; set; } = 240;

    protected internal override void OnFrame()
    {
        using var _ = Stage.Decorate();
        Frame.Rotation = (Frame.Rotation - Speed * Clock.RealDelta) % 360;
    }
}
