namespace Duzu;

/// <summary>Marks a component, such as a purse, whose popup needs a shade of its own behind it.</summary>
public interface IOverShade;
