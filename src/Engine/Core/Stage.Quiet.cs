namespace Engine;

// A game that waits for its player still moves a little. It needs few pictures for that, and the processor rests.
public sealed partial class Stage
{
    /// <summary>Seconds from frame to frame while the stage is quiet.</summary>
    public const double QuietFrame = 1 / 12.0;
    private const double QuietAfter = 3, LargeStillAfter = 4, StillAfter = 30, Slowing = 2;
    private const double LongPicture = 1 / 30.0, SparesFor = 300;
    private const int LongPictures = 5;

    private double stirredAt_, touchedAt_, sparesUntil_;
    private int longPictures_;
    private long changedIn_;
    private bool isDecoration_;

    /// <summary>Whether nothing happens, and what moves is decoration.</summary>
    public bool IsQuiet => Clock.RealTime - stirredAt_ > QuietAfter && changedIn_ != Clock.Frame;

    /// <summary>The player has done something: everything moves smoothly for a while.</summary>
    public void Stir() => stirredAt_ = Clock.RealTime;

    /// <summary>Seconds since the player has done something.</summary>
    public double Untouched => Clock.RealTime - touchedAt_;
    internal void Touch()
    {
        touchedAt_ = Clock.RealTime;
        Stir();
    }

    /// <summary>Counts all changes as decoration until the result is disposed: <c>using (Stage.Decorate())</c>.</summary>
    public Decoration Decorate() => new(this);

    public readonly ref struct Decoration
    {
        private readonly Stage stage_;
        private readonly bool before_;

        internal Decoration(Stage stage) => (stage_, before_, stage.isDecoration_) = (stage, stage.isDecoration_, true);

        public void Dispose() => stage_.isDecoration_ = before_;
    }

    /// <summary>Notes that something has changed. One change, as of a countdown, is no motion.</summary>
    private void Follow()
    {
        if (isDecoration_) return;
        if (changedIn_ == Clock.Frame - 1) Stir();
        changedIn_ = Clock.Frame;
    }

    /// <summary>
    /// Notes how long the processor has painted a picture. When it can't keep up, large decoration
    /// stands still for some minutes, so that all else moves smoothly.
    /// </summary>
    public void Painted(double seconds)
    {
        longPictures_ = seconds > LongPicture ? longPictures_ + 1 : 0;
        if (longPictures_ >= LongPictures) sparesUntil_ = Clock.RealTime + SparesFor;
    }

    /// <summary>How fast decoration moves: after a while it comes to rest, until something happens. What is large is dear to paint, and rests sooner.</summary>
    internal float PaceOf(bool large) => large && Clock.RealTime < sparesUntil_ ? 0
        : (float)Math.Clamp((stirredAt_ + (large ? LargeStillAfter : StillAfter) + Slowing - Clock.RealTime) / Slowing, 0, 1);

    /// <summary>Whether decoration has come to rest: what moves by steps waits, too.</summary>
    public bool IsStill => PaceOf(large: false) <= 0;

    internal bool IsLarge(SceneObject item) => item.Frame.WorldBounds is var bounds && bounds.Width * bounds.Height > ScreenSize.X * ScreenSize.Y / 10;
}
