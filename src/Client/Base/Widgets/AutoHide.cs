namespace Duzu;

/// <summary>Hides its object when it has been seen for so long, in one go or several.</summary>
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
