using SkiaSharp;
using Vantor;

namespace Duzu;

public sealed class StringColorDictionary : SerializableDictionary<string, SKColor>
{
    public StringColorDictionary() { }
    public StringColorDictionary(IDictionary<string, SKColor> source) : base(source) { }
}

/// <summary>Balances by currency.</summary>
public sealed class StringLongDictionary : SerializableDictionary<string, long>;

/// <summary>Chests by slot.</summary>
public sealed class StringChestDictionary : SerializableDictionary<string, Chest>
{
    public StringChestDictionary() { }
    public StringChestDictionary(IDictionary<string, Chest> source) : base(source) { }
}

/// <summary>Bets by rule and kind of table, as the server names them: "1_3".</summary>
public sealed class StringBetConfigDictionary : SerializableDictionary<string, BetConfiguration>
{
    public StringBetConfigDictionary() { }
    public StringBetConfigDictionary(IDictionary<string, BetConfiguration> source) : base(source) { }
}
