namespace Duzu;

/// <summary>One racer's lane.</summary>
public sealed class RaceTrack : Component
{
    private const float PopTime = .4f, PlateHeight = 140, MarkerHeight = 384, MarkerWidth = 220, LargestPart = .36f;

    [Bound] private RaceProgressMarker progressionMarker = null!;
    [Bound] private Label playerName = null!, progressText = null!, Rank = null!;
    [Bound] private SceneObject Place = null!;

    private int milestoneProgress, place_;

    public PlayerRaceEventData Racer { get; private set; } = new();
    /// <summary>Where the balloon is at this moment, from 0 to 1.</summary>
    public float Progress => progressionMarker.Progress;
    public bool IsMoving => progressionMarker.IsMoving;

    /// <param name="racer">Who flies here.</param>
    /// <param name="index">From 0; every lane has another balloon.</param>
    /// <param name="target">Points to the finish.</param>
    /// <param name="seen">Those that the player knows of.</param>
    public void InitializeTrack(PlayerRaceEventData racer, int index, int target, int seen)
    {
        (Racer, milestoneProgress, place_) = (racer, target, 0);
        var isMe = RaceEventController.IsMe(racer);
        GetComponent<Looks>()!.Set("me", isMe);
        if (isMe) playerName.UpdateTokenAndRefresh("YOU_TOKEN");
        else playerName.UpdateTextAndRefresh(racer.Name);
        progressionMarker.Init(racer, index, (float)seen / target);
        ShowPoints(seen);
    }

    /// <summary>From the plate with the name to the finish above.</summary>
    protected override void OnRectChanged()
    {
        var way = Frame.Height - PlateHeight;
        var scale = Math.Min(1, Math.Min(Frame.Width / MarkerWidth, way * LargestPart / MarkerHeight));
        progressionMarker.Frame.Scale = new(scale);
        progressionMarker.SetWay(PlateHeight, Frame.Height - scale * MarkerHeight);
    }

    private void ShowPoints(int points) => progressText.Text = $"{points}/{milestoneProgress}";

    /// <summary>To where the racer is now.</summary>
    public void MakeProgress(PlayerRaceEventData racer)
    {
        Racer = racer;
        ShowPoints(racer.CurrentPoints);
        progressionMarker.SetProgression((float)racer.CurrentPoints / milestoneProgress);
    }

    /// <summary>Who has passed somebody, or was passed, can be seen to.</summary>
    public void ShowPlace(int place)
    {
        if (place == place_) return;
        var before = place_;
        place_ = place;
        Rank.Text = $"{place}";
        if (before == 0) return;
        if (RaceEventController.IsMe(Racer)) SoundManager.Instance.PlaySound(SOUNDS.RANK_CHANGE, SOUNDPOOL.COMMON);
        Place.Frame.Scale = new(1.6f);
        Place.Frame.Scale(1, PopTime).Ease(Ease.OutBack);
        progressionMarker.Pass(place < before);
    }

    /// <summary>Who it is.</summary>
    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        if (Racer.isComputer) Toast.Show("LEAGUE_COMPUTER");
        else ActionShowPlayerProfile.Create(Racer.Pid, Racer.Name, Racer.Avatar).RunAction();
    }
}
