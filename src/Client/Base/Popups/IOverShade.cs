namespace Duzu;

/// <summary>Something of a popup that needs the shade behind it.</summary>
public interface IOverShade;
