/*
 * Lets the player edit one line of text with keyboard and pointer, and draws the caret and the
 * selection over a masked area that OnCreate builds around the label. Keys, typed text and code
 * change the text through Replace, and undo and redo through Step; both end in Become, which
 * stores it, redraws and tells the listeners. Moves that leave the text alone go through MoveTo or
 * set the two ends of the selection directly. Show lays everything out anew from the text, the
 * caret, the selection and the focus, so it has to run after each change of them.
 */
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>One line of text that the player can write.</summary>
public class TextField : Component, IFocusHandler, IPressHandler, IDragHandler
{
    private const double BlinkSeconds = 0.53;
    private const float CaretWidth = 2;

    private string _value = "";
    private Box _area = null!, _caret = null!, _selection = null!;
    /// <summary>
    /// Indexes into _value: the caret and the fixed end of the selection. They are equal when
    /// nothing is selected, and either may be the greater.
    /// </summary>
    private int _at, _anchor;
    /// <summary>
    /// How far the label is pushed to the left, to keep the caret within the area.
    /// </summary>
    private float _shift;
    private double _movedAt;
    private bool _isPassword;

    /// <summary>What stood here before each step of the player's, and what he took back. Letters typed one after the other are one step.</summary>
    private readonly Stack<(string Text, int At)> _before = new(), _after = new();
    /// <summary>
    /// Where the last insertion ended, or -1 if the next letter must begin a new undo step.
    /// </summary>
    private int _typedTo = -1;

    /// <summary>Shows what is written, from the left; it is cut off at its own box.</summary>
    public Text Label = null!;

    /// <summary>Shows while nothing is written.</summary>
    public Graphic? Placeholder;

    /// <summary>Most letters that can be written; 0 sets no limit.</summary>
    public int CharacterLimit;
    public bool Interactable = true;
    public Color SelectionColor = new(0.35f, 0.55f, 1, 0.5f);

    /// <summary>The text changed, by the player or by code.</summary>
    public Listeners<string> ValueChanged = new();

    /// <summary>The player pressed Return.</summary>
    public Listeners<string> Submitted = new();

    [Authored]
    public string Value
    {
        get => _value;
        set
        {
            string before = _value;
            // Going through Replace applies the character limit and tells the listeners, but also
            // records an undo step, which is why the history is cleared afterwards.
            Replace(0, before.Length, value ?? "");
            if (_value == before) return;
            // What the program wrote or cleared is not the player's to take back.
            _before.Clear();
            _after.Clear();
            _typedTo = -1;
        }
    }

    /// <summary>Shows dots, and lets nothing be copied.</summary>
    [Authored]
    public bool IsPassword
    {
        get => _isPassword;
        set
        {
            _isPassword = value;
            Show();
        }
    }

    public bool IsFocused => Focus.Current == SceneObject;

    Box IFocusHandler.Caret => _caret;

    /// <summary>Gives the keyboard to this field.</summary>
    public void TakeFocus()
    {
        if (IsActiveAndEnabled && Interactable) Focus.Current = SceneObject;
    }

    private (int From, int To) Selected => (Math.Min(_at, _anchor), Math.Max(_at, _anchor));

    protected override void OnCreate()
    {
        // The label moves within an area of its own size when the text is longer than the field.
        var label = Label.Box;
        // The area must copy the label's placement before the label is stretched to fill it. The
        // selection bar is added before the label moves in and the caret after it, which sets
        // their order among the area's children.
        _area = new SceneObject("Area", Label.SceneObject.Parent).Box;
        _area.SceneObject.SiblingIndex = Label.SceneObject.SiblingIndex;
        (_area.AnchorMin, _area.AnchorMax, _area.Pivot) = (label.AnchorMin, label.AnchorMax, label.Pivot);
        (_area.SizeDelta, _area.AnchoredPosition) = (label.SizeDelta, label.AnchoredPosition);
        _area.SceneObject.AddComponent<Mask>();
        _selection = AddBar("Selection", SelectionColor);
        Label.SceneObject.SetParent(_area.SceneObject, keepWorldPlace: false);
        (label.AnchorMin, label.AnchorMax, label.Pivot) = (Vector2.Zero, Vector2.One, new Vector2(0, 0.5f));
        (label.SizeDelta, label.AnchoredPosition) = (Vector2.Zero, Vector2.Zero);
        (Label.Wrap, Label.RichText, Label.Alignment, Label.Overflow) = (false, false, TextAnchor.MiddleLeft, TextOverflow.Overflow);
        _caret = AddBar("Caret", Label.Color);
        Show();
    }

    /// <summary>
    /// Anchors and pivot sit at the left middle of the area, so a bar's anchored X is its distance
    /// from the left edge. The bars are no hit targets, to leave presses to the field.
    /// </summary>
    private Box AddBar(string name, Color color)
    {
        var bar = new SceneObject(name, _area.SceneObject);
        var image = bar.AddComponent<Image>();
        (image.Color, image.HitTarget) = (color, false);
        (bar.Box.AnchorMin, bar.Box.AnchorMax, bar.Box.Pivot) = (new Vector2(0, 0.5f), new Vector2(0, 0.5f), new Vector2(0, 0.5f));
        return bar.Box;
    }

    // ---- keyboard

    public void OnFocus()
    {
        if (!Interactable)
        {
            Focus.Current = null;
            return;
        }
        (_anchor, _at) = (0, _value.Length);
        Show();
    }

    public void OnBlur()
    {
        _anchor = _at;
        Show();
    }

    public void OnText(string text) => Insert(text);

    public bool OnKey(KeyPress key)
    {
        var (from, to) = Selected;
        // Control and Alt together make letters on many keyboards.
        bool command = key.Control && !key.Alt;
        switch (key.Key)
        {
            // With a selection and no Shift, an arrow only drops the selection at its edge: from 2
            // to 5, Left goes to 2 and Right to 5.
            case Key.Left: MoveTo(from != to && !key.Shift ? from : Previous(_at, key.Control), key.Shift); break;
            case Key.Right: MoveTo(from != to && !key.Shift ? to : Next(_at, key.Control), key.Shift); break;
            case Key.Home: MoveTo(0, key.Shift); break;
            case Key.End: MoveTo(_value.Length, key.Shift); break;
            case Key.Backspace: Replace(from == to ? Previous(from, key.Control) : from, to, ""); break;
            case Key.Delete: Replace(from, from == to ? Next(to, key.Control) : to, ""); break;
            case Key.Return or Key.KeypadEnter: Submitted.Invoke(_value); break;
            case Key.Escape:
                Focus.Current = null;
                // Where nothing is written yet the whole screen is meant.
                return _value.Length > 0;
            // Without the command these letters reach the default case and return false; what they
            // write comes in through OnText.
            case Key.A when command:
                _anchor = 0;
                MoveTo(_value.Length, true);
                break;
            case Key.C or Key.X when command && from != to && !_isPassword:
                Clipboard.Text = _value[from..to];
                if (key.Key == Key.X) Replace(from, to, "");
                break;
            case Key.V when command:
                // A copied line brings its end along.
                if (Clipboard.Text.Trim('\r', '\n') is { Length: > 0 } copied) Insert(copied);
                break;
            case Key.Z when command && !key.Shift: Step(_before, _after); break;
            case Key.Z or Key.Y when command: Step(_after, _before); break;
            default: return false;
        }
        return true;
    }

    /// <summary>
    /// Goes past Replace, which would record the step itself and empty the redo stack. The present
    /// state moves to the other stack, so the step can be reversed.
    /// </summary>
    private void Step(Stack<(string Text, int At)> from, Stack<(string Text, int At)> to)
    {
        if (!from.TryPop(out var state)) return;
        to.Push((_value, _at));
        _typedTo = -1;
        Become(state.Text, state.At);
    }

    private void Insert(string text)
    {
        // Line breaks and tabs become blanks and other control characters are dropped, which keeps
        // the text on one line: "a\r\nb" turns into "a b".
        var letters = text.Where(letter => !char.IsControl(letter) || letter is '\n' or '\t').Select(letter => char.IsControl(letter) ? ' ' : letter);
        var (from, to) = Selected;
        Replace(from, to, string.Concat(letters));
    }

    private void Replace(int from, int to, string by)
    {
        // What is replaced makes room: with a limit of 5, four letters and two of them selected, 5
        // - (4 - 2) = 3 may come in.
        int room = CharacterLimit <= 0 ? int.MaxValue : Math.Max(0, CharacterLimit - (_value.Length - (to - from)));
        // A cut between the halves of a surrogate pair would leave a broken character, so the
        // first half goes too.
        if (by.Length > room) by = by[..(room > 0 && char.IsHighSurrogate(by[room - 1]) ? room - 1 : room)];
        string changed = string.Concat(_value.AsSpan(0, from), by, _value.AsSpan(to));
        if (changed != _value)
        {
            // A blank starts a new step and the letters after it join it: "ab cd" typed letter by
            // letter is undone as " cd", then "ab".
            bool goesOn = from == to && from == _typedTo && !string.IsNullOrWhiteSpace(by);
            if (!goesOn) _before.Push((_value, _at));
            _after.Clear();
            _typedTo = by.Length > 0 ? from + by.Length : -1;
        }
        // Called even if the text stayed the same, as the caret must still move and the selection
        // collapse.
        Become(changed, from + by.Length);
    }

    /// <summary>The only place where the text changes.</summary>
    private void Become(string changed, int at)
    {
        _at = _anchor = at;
        bool isNew = changed != _value;
        _value = changed;
        Show();
        // Comes last, so that listeners find text and caret up to date and may set Value again.
        if (isNew) ValueChanged.Invoke(changed);
    }

    private void MoveTo(int place, bool select)
    {
        _at = place;
        if (!select) _anchor = place;
        Show();
    }

    /// <summary>One step to the right: a letter with its marks, or a word with the blanks behind it.</summary>
    private int Next(int place, bool word)
    {
        if (place >= _value.Length) return _value.Length;
        if (!word) return place + StringInfo.GetNextTextElementLength(_value, place);
        while (place < _value.Length && !char.IsWhiteSpace(_value[place])) place++;
        while (place < _value.Length && char.IsWhiteSpace(_value[place])) place++;
        return place;
    }

    /// <summary>
    /// Steps are only known forwards, so this walks from the start and keeps the last stop before
    /// the place. By words in "one two", the stops are 0, 4 and 7, so 7 leads to 4, and 4 to 0.
    /// </summary>
    private int Previous(int place, bool word)
    {
        int before = 0;
        for (int next = 0; next < place; next = Next(next, word)) before = next;
        return before;
    }

    // ---- pointer

    public void OnPointerDown(PointerEvent pointer)
    {
        if (!IsFocused) return;
        int place = PlaceUnder(pointer);
        // For two clicks, the search back starts one further on, so that a press right before a
        // word finds that word and not the one before: in "one two", place 4 gives Previous(5) = 4
        // and Next(4) = 7.
        if (pointer.ClickCount >= 3) (_anchor, _at) = (0, _value.Length);
        else if (pointer.ClickCount == 2) (_anchor, _at) = (Previous(Math.Min(place + 1, _value.Length), true), Next(place, true));
        else
        {
            MoveTo(place, Keyboard.IsDown(Key.Shift));
            return;
        }
        Show();
    }

    public void OnPointerUp(PointerEvent pointer) { }
    public void OnBeginDrag(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer)
    {
        if (IsFocused) MoveTo(PlaceUnder(pointer), true);
    }

    public void OnEndDrag(PointerEvent pointer) { }

    private int PlaceUnder(PointerEvent pointer)
    {
        if (!pointer.TryGetPlaceIn(_area, out var point)) return _at;
        // Adding the shift turns a place in the area into a distance from the start of the text.
        float x = point.X - _area.Rect.X + _shift;
        int low = 0, high = _value.Length;
        while (low < high)
        {
            // Finds the last index whose width is not beyond x. Rounding up matters: with high =
            // low + 1, rounding down would give low again and the loop would not end.
            int middle = (low + high + 1) / 2;
            if (WidthTo(middle) <= x) low = middle;
            else high = middle - 1;
        }
        int next = Next(low, false);
        // Takes the nearer side of the letter: with letters 10 wide and x = 27, low is 2, and 7
        // from the left against 3 from the right gives 3.
        return next > low && x - WidthTo(low) > WidthTo(next) - x ? next : low;
    }

    // ---- look

    private string Shown => _isPassword ? new string('•', _value.Length) : _value;

    /// <summary>
    /// Measures the shown text, which for a password is one dot for each char, so indexes into
    /// _value fit both. Tags count as plain letters, as in the label.
    /// </summary>
    private float WidthTo(int place)
    {
        if ((Label.Font.IsAlive() ? Label.Font : FontFace.Default) is not { } face) return 0;
        float width = 0;
        foreach (var glyph in new TextBody(Shown[..place], false, Label.FontSize, face).Glyphs) width += glyph.Advance;
        return width * Label.FontSize;
    }

    private void Show()
    {
        // Value and IsPassword may be set before OnCreate has built the bars; OnCreate then shows
        // the result.
        if (_caret == null) return;
        Label.Value = Shown;
        Placeholder?.SceneObject.SetActive(_value.Length == 0);
        // Restarts the blinking, so the caret is visible right after each step.
        _movedAt = Time.UnscaledNow;
        // With a room of 100, a text 150 wide and the caret at 130, the shift is held between 30
        // and 50; from 0 it goes to 30, which puts the caret at 100.
        float caret = WidthTo(_at), room = _area.Size.X - CaretWidth;
        // The caret always shows, and no gap opens behind the last letter. Who is done writing sees how the text begins.
        _shift = IsFocused ? Math.Clamp(_shift, Math.Max(0, caret - room), Math.Max(0, Math.Min(caret, WidthTo(_value.Length) - room))) : 0;
        Label.Box.AnchoredPosition = new Vector2(-_shift, 0);
        float height = Label.FontSize * 1.3f;
        _caret.AnchoredPosition = new Vector2(caret - _shift, 0);
        _caret.Size = new Vector2(CaretWidth, height);
        var (from, to) = Selected;
        float start = WidthTo(from);
        _selection.AnchoredPosition = new Vector2(start - _shift, 0);
        _selection.Size = new Vector2(WidthTo(to) - start, height);
        _selection.SceneObject.SetActive(IsFocused && from != to);
        Blink();
    }

    /// <summary>
    /// Visible in the first half of each 1.06 seconds: 0.6 after the last step it is hidden, at 1.2
    /// the remainder is 0.14 and it shows again.
    /// </summary>
    private void Blink() => _caret.SceneObject.SetActive(IsFocused && (Time.UnscaledNow - _movedAt) % (2 * BlinkSeconds) < BlinkSeconds);

    protected override void OnFrame() => Blink();

    protected override void OnDisable() => Focus.Leave(SceneObject);
}
