namespace Source.Components.Common;

/// <summary>The scroll bar of lists: it shows only while there is something to scroll.</summary>
public class ConditionalScrollbar : Scrollbar;
