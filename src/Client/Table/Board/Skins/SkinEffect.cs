namespace Duzu;

/// <summary>
/// What a collected thing does at its great moment: a die that shows a six, a pawn that captures. Its view, "Skins/die-volcano", is named
/// after the thing's bundle, and so is its sound; things without one do nothing.
/// </summary>
public sealed class SkinEffect : Component
{
    private const string Folder = "Skins/";

    public static string? SoundOf(string bundle) => $"Sounds/{Folder}{bundle}" is var sound && Resources.Exists(sound, ".sound") ? sound : null;

    public static bool Play(string bundle, SceneObject at, bool isHeard = true)
    {
        if (bundle.Length == 0 || !Views.Exists(Folder + bundle)) return false;
        var effect = Views.Create<SkinEffect>(Folder + bundle, at);
        effect.Frame.AnchoredPosition = default;
        var animator = effect.GetComponent<Animator>()!;
        animator.Finished += _ => effect.Object.Destroy();
        animator.Play("Play");
        if (isHeard && SoundOf(bundle) is { } sound) SoundManager.Instance.PlaySound(sound, SOUNDPOOL.GAME);
        return true;
    }

    // Whoever hides it has no use for the rest.
    protected override void OnDisabled() => Object.Destroy();
}
