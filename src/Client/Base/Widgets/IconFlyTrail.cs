namespace Duzu;

/// <summary>A picture and "+3", which rise from where somebody has won so many of these things.</summary>
public sealed class IconFlyTrail : Component
{
    private const string gameTrail = "Trail_Game";

    [Bound] private Label countText_ = null!;
    [Bound] private Picture keyIcon_ = null!;

    private Animator animator_ => GetComponent<Animator>()!;

    protected override void OnCreated() => animator_.Finished += _ => ResetTrail();

    public void Init(int count, string icon)
    {
        (countText_.Text, keyIcon_.Art) = ($"+{count}", icon);
        Object.SetActive(true);
    }

    public void AnimateGameSceneTrail() => animator_.Play(gameTrail);
    public void ResetTrail() => Object.SetActive(false);
}
