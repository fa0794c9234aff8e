using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>What the game gives to the live-ops library.</summary>
public sealed class TKVantorBridge : IVantorBridge
{
    public ILanguageManager LanguageManager => Duzu.LanguageManager.Instance;
}
