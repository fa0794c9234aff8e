namespace Duzu;

/// <summary>Moments of a match that widgets of features follow.</summary>
public enum GamePlayUiEvent
{
    GameStart = 0,
    DiceRoll = 1,
    PawnMove = 2,
    GameReset = 3,
    GameEndResultScreen = 4,
    GameReconnect = 5,
}

public sealed class GamePlayUiEventSystem
{
    public static readonly GamePlayUiEventSystem Instance = new();

    private readonly Dictionary<GamePlayUiEvent, News> _subscribers = Enum.GetValues<GamePlayUiEvent>().ToDictionary(moment => moment, _ => new News());

    /// <summary>The news of one moment, which a component can follow.</summary>
    public News this[GamePlayUiEvent eventType] => _subscribers[eventType];

    public void Register(GamePlayUiEvent eventType, Action handler) => this[eventType].Add(handler);
    public void Unregister(GamePlayUiEvent eventType, Action handler) => this[eventType].Remove(handler);
    public void Dispatch(GamePlayUiEvent eventType) => this[eventType].Tell();
}
