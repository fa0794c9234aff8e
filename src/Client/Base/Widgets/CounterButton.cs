using System.Globalization;

namespace Duzu;

/// <summary>A button with a picture and a count of presses. The player can press it once; then it waits to be set up again.</summary>
public sealed class CounterButton : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Label = null!;
    private Action? onClick_;
    private Tween? iconTween;

    public string Id { get; set; } = "";

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnClicked;
    protected override void OnDestroyed() => CleanupTween();
    private void CleanupTween() => TweenUtils.CleanupTween(ref iconTween);

    public void Init(Action? callback)
    {
        CleanupTween();
        Icon.Frame.Scale = new(1);
        SetInteractable(true);
        onClick_ = callback;
    }

    public void SetVisuals(int count, bool interactable)
    {
        SetCount(count);
        SetInteractable(interactable);
    }

    /// <summary>Shows a count; for 0 there is no number.</summary>
    public void SetCount(int count)
    {
        Label.Text = count.ToString(CultureInfo.InvariantCulture);
        Label.Object.SetActive(count > 0);
    }

    public void SetInteractable(bool interactable) => GetComponent<Button>()!.Interactable = interactable;

    private void OnClicked()
    {
        SoundManager.Instance.PlayClickSound();
        CleanupTween();
        iconTween = UiAnimations.PlayPunchScaleAnimation(Icon.Frame, onComplete: () => SetInteractable(false));
        onClick_?.Invoke();
    }
}
