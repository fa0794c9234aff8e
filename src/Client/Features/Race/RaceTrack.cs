using Vantor;

namespace Duzu;

/// <summary>One racer's lane.</summary>
public sealed class RaceTrack : Component
{
    private const float PopTime = .4f, UntilReport = 2;

    [Bound] private RaceProgressMarker progressionMarker = null!;
    [Bound] private Label playerName = null!, progressText = null!, Rank = null!;
    [Bound] private SceneObject Place = null!, LeftBgFill = null!, RightBgFill = null!;
    /// <summary>The cups of the first, the second and the third.</summary>
    [Bound] private SceneObject[] FinalTrophy = [];

    private InitParams _initParams = new();
    private int place_;

    public sealed record InitParams
    {
        /// <summary>Whether it's the first lane, where the row ends.</summary>
        public bool isFirstTrack { get; init; }
        public bool isLastTrack { get; init; }
        /// <summary>The racer whose balloon this is.</summary>
        public PlayerRaceEventData playerInfo { get; init; } = new();
        /// <summary>The points that lead to the finish.</summary>
        public int milestone { get; init; } = 1;
        /// <summary>The number of the lane, from 0; each has its own balloon.</summary>
        public int index { get; init; }
        /// <summary>The last place that gets a cup.</summary>
        public int MaxRewardRank { get; init; }
        /// <summary>Called when the racer has come in, and the player has seen it.</summary>
        public Action<string>? OnCompleteProgression { get; init; }
    }

    public PlayerRaceEventData Racer => _initParams.playerInfo;
    /// <summary>Where the balloon is at this moment, from 0 to 1.</summary>
    public float Progress => progressionMarker.Progress;
    public bool IsMoving => progressionMarker.IsMoving;

    protected override void OnCreated() => progressionMarker.OnCompleteProgression += ProgressionComplete;

    public void InitializeTrack(InitParams initParams)
    {
        (_initParams, place_) = (initParams, 0);
        CancelAll();
        LeftBgFill.SetActive(initParams.isFirstTrack);
        RightBgFill.SetActive(initParams.isLastTrack);
        var isMe = RaceLevelController.IsMe(Racer);
        GetComponent<Looks>()!.Set("me", isMe);
        if (isMe) playerName.UpdateTokenAndRefresh("YOU_TOKEN");
        else playerName.UpdateTextAndRefresh(Racer.Name);
        var seen = Math.Min(Racer.CachedProgress, Racer.CurrentPoints);
        progressionMarker.Init(Racer, initParams.index, (float)seen / initParams.milestone);
        ShowPoints(seen);
        HideTrophies();
        if (seen >= initParams.milestone) ProgressionComplete();
    }

    private void ShowPoints(int points) => progressText.Text = $"{points}/{_initParams.milestone}";

    private void HideTrophies()
    {
        foreach (var trophy in FinalTrophy) trophy.SetActive(false);
    }

    /// <summary>Brings the balloon to where the racer is now.</summary>
    public void MakeProgress(PlayerRaceEventData racer)
    {
        _initParams = _initParams with { playerInfo = racer };
        ShowPoints(racer.CurrentPoints);
        progressionMarker.SetProgression((float)racer.CurrentPoints / _initParams.milestone);
    }

    /// <summary>Gives the racer, who has come in, the cup of their place.</summary>
    private void ProgressionComplete()
    {
        HideTrophies();
        if (Racer.Rank <= _initParams.MaxRewardRank) FinalTrophy.ElementAtOrDefault(Racer.Rank - 1)?.SetActive(true);
        if (RaceLevelController.IsMe(Racer)) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        Schedule(() => _initParams.OnCompleteProgression?.Invoke(Racer.Pid), UntilReport);
    }

    /// <summary>Shows the racer's place. When the place has changed, the balloon shows that, too.</summary>
    public void ShowPlace(int place)
    {
        if (place == place_) return;
        var before = place_;
        place_ = place;
        Rank.Text = $"{place}";
        if (before == 0) return;
        if (RaceLevelController.IsMe(Racer)) SoundManager.Instance.PlaySound(SOUNDS.RANK_CHANGE, SOUNDPOOL.COMMON);
        Place.Frame.Scale = new(1.6f);
        Place.Frame.Scale(1, PopTime).Ease(Ease.OutBack);
        progressionMarker.Pass(place < before);
    }

    /// <summary>Shows who the racer is.</summary>
    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        if (Racer.isComputer) Toast.Show("LEAGUE_COMPUTER");
        else ActionShowPlayerProfile.Create(Racer.Pid, Racer.Name, Racer.Avatar).RunAction();
    }
}
