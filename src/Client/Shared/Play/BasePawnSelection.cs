namespace Duzu;

/// <summary>One of the pawns to choose from. It waits on its podium; the chosen one hops down and comes nearer.</summary>
public sealed class BasePawnSelection : Button
{
    private const string IdleState = "Idle", HighlightState = "highlite";
    private const float ChosenScale = 1.2f, Nearing = .16f;

    [Bound] private Animator Anims1 = null!;
    [Bound] private SceneObject Podium = null!;

    public void Selected() => Show(true, ChosenScale, HighlightState);

    public void UnSelected()
    {
        // The others don't stir when one is chosen.
        if (IsSelected) Show(false, 1, IdleState);
    }

    private void Show(bool isChosen, float scale, string state)
    {
        IsSelected = isChosen;
        Podium.SetActive(!isChosen);
        Tweens.Kill(Anims1.Frame);
        Anims1.Frame.Scale(scale, Nearing);
        Anims1.Play(state);
    }
}
