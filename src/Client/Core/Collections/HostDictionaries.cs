using Vantor;

namespace Duzu;

/// <summary>Bets by rule and kind of table, as the server names them.</summary>
public sealed class StringBetConfigDictionary : SerializableDictionary<string, BetConfiguration>
{
    public StringBetConfigDictionary() { }
    public StringBetConfigDictionary(IDictionary<string, BetConfiguration> source) : base(source) { }
}
