namespace Engine;

/// <summary>Several motions on one time line, played as one. A motion that is added no longer runs on its own.</summary>
public sealed class Sequence : Tween
{
    private readonly List<(float Start, Tween Tween)> parts_ = [];
    private float last_;
    private double at_;

    protected override Ease NaturalEase => Engine.Ease.Linear;

    /// <summary>Adds a motion after all that are there.</summary>
    public Sequence Append(Tween tween) => Insert(Length, tween);
    public Sequence Append(Action call) => Append(new Interval(0).OnComplete(call));
    /// <summary>Adds a motion that begins together with the one appended or inserted last.</summary>
    public Sequence Join(Tween tween) => Add(last_, tween);
    public Sequence Wait(float seconds) => Append(new Interval(seconds));

    /// <summary>Adds a motion at that time from the start.</summary>
    public Sequence Insert(float at, Tween tween)
    {
        last_ = at;
        return Add(at, tween);
    }

    public Sequence Insert(float at, Action call) => Add(at, new Interval(0).OnComplete(call));

    private Sequence Add(float at, Tween tween)
    {
        tween.Drive();
        var place = parts_.FindLastIndex(p => p.Start <= at) + 1;
        parts_.Insert(place, (at, tween));
        Length = Math.Max(Length, at + tween.FullLength);
        return this;
    }

    protected override void Begin() { }

    protected override void Show(float way)
    {
        var time = Math.Clamp(way, 0, 1) * (double)Length;
        if (time >= at_) Forwards(time);
        else Backwards(time);
        at_ = time;
    }

    private void Forwards(double time)
    {
        for (var i = 0; i < parts_.Count && parts_[i].Start <= time + 1e-5 && !IsDone; i++)
            if (!parts_[i].Tween.IsAtEnd) parts_[i].Tween.Seek(time - parts_[i].Start + 1e-5);
    }

    private void Backwards(double time)
    {
        for (var i = parts_.Count - 1; i >= 0 && !IsDone; i--)
        {
            var (start, tween) = parts_[i];
            if (start >= time) tween.Reset();
            else if (start + tween.FullLength > time) tween.Seek(time - start);
        }
    }

    protected override void Turn(bool yoyo, bool backwards)
    {
        Show(backwards ? 0 : 1);
        if (!yoyo) Back();
    }

    protected override void Back()
    {
        Backwards(0);
        at_ = 0;
    }

    internal override void End()
    {
        if (IsDone) return;
        base.End();
        foreach (var (_, tween) in parts_) tween.End();
    }
}
