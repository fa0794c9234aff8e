namespace Vantor.ExposedInterface;

/// <summary>All that the live-ops library takes from the game. It never reaches for the game's own controllers.</summary>
public interface IVantorBridge
{
    ILanguageManager LanguageManager { get; }
}
