namespace Duzu;

/// <summary>Hides its object after it has been visible for so many seconds, in one go or several.</summary>
public sealed class AutoHide : Component
{
    private float currentTimePassed;

    public float SecondsToShow { get; set; } = 8;

    protected override void OnFrame()
    {
        currentTimePassed += Clock.Delta;
        if (currentTimePassed < SecondsToShow) return;
        currentTimePassed = 0;
        Object.SetActive(false);
    }
}
