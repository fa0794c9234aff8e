namespace Engine;

/// <summary>The running motions. A key is a target, a scene object (all that moves on it) or an id.</summary>
public static class Tweens
{
    private static TweenList All => Stage.Current.Tweens;

    public static int Running => All.Count(null);
    public static bool IsRunning(object key) => All.Count(key) > 0;

    public static void Kill(object key, bool complete = false) => All.Each(key, complete ? static t => t.Kill(true) : static t => t.Kill());

    /// <summary>
    /// Ends all motions, but not the calls put off by <c>Tween.Call</c>: somebody waits for them. What has asked for it by
    /// <see cref="Tween.CompleteWhenStopped"/> is put at its end first.
    /// </summary>
    public static void StopAll() => All.Each(null, static t =>
    {
        if (t is not Interval || t.CompletesWhenStopped) t.Kill(t.CompletesWhenStopped);
    });
}

internal sealed class TweenList
{
    private readonly List<Tween> all_ = [];

    public void Add(Tween tween) => all_.Add(tween);

    public int Count(object? key)
    {
        var count = 0;
        foreach (var tween in all_)
            if (tween.IsRunning && (key == null || tween.Matches(key))) count++;
        return count;
    }

    public void Each(object? key, Action<Tween> act) =>
        all_.FindAll(t => !t.IsDone && !t.IsDriven && (key == null || t.Matches(key))).ForEach(act);

    public void Step()
    {
        for (int i = 0, count = all_.Count; i < count; i++) all_[i].Advance();
        all_.RemoveAll(static t => t.IsDone || t.IsDriven);
    }
}

public sealed partial class Stage
{
    internal readonly TweenList Tweens = new();
    internal readonly List<Animator> Animators = [];

    partial void Motion()
    {
        for (var i = 0; i < Animators.Count; i++) Animators[i].Step();
        Tweens.Step();
        Sound.Step();
    }
}
