/*
 * Types into text fields with scripted keys and checks value, focus, clipboard and events. Field
 * builds a box with a label and a field; Keys turns a short script into key presses and text, then
 * runs a frame. A field must have the focus before Keys can write into it.
 */
using Engine;

namespace Tests.Controls;

public class TextFieldTests : ScreenTest
{
    private TextField Field(string name, float y)
    {
        var box = Area(Screen.SceneObject, name, 0, y, 300, 40);
        var label = new SceneObject("label", box.SceneObject).AddComponent<Text>();
        (label.Box.Size, label.HitTarget) = (new System.Numerics.Vector2(280, 30), false);
        var draft = new SceneObject("field", box.SceneObject);
        // The field is switched on only after it has its label.
        draft.SetActive(false);
        var field = draft.AddComponent<TextField>();
        field.Label = label;
        draft.SetActive(true);
        return field;
    }

    /// <summary>
    /// Words are split at spaces. If the part after the last plus names a Key, it is pressed with
    /// the parts before it held; otherwise the word is typed, with underscores as spaces. Case
    /// counts: "a" is typed, "Control+A" is pressed. A short number would parse as a key, too;
    /// 1234567890123 is too large for that.
    /// </summary>
    private static void Keys(string keys)
    {
        foreach (var word in keys.Split(' '))
        {
            var parts = word.Split('+');
            if (Enum.TryParse(parts[^1], out Key key)) ScriptedInput.Press(key, [.. parts[..^1].Select(Enum.Parse<Key>)]);
            else ScriptedInput.Type(word.Replace('_', ' '));
        }
        Frames(1);
    }

    /// <summary>
    /// Undo works in steps, not letters: "a b c" is one step, and so is a selection replaced by "c
    /// d". An accented letter or an emoji with its skin tone counts as one character for Left and
    /// Backspace.
    /// </summary>
    [Theory]
    [InlineData("abc Left Left -", "a-bc")]
    [InlineData("abc Backspace Home Delete", "b")]
    [InlineData("one_two_three Control+Backspace", "one two ")]
    [InlineData("one_two Control+Left Shift+Home -", "-two")]
    [InlineData("ab Control+A Control+C End Control+V Control+V", "ababab")]
    [InlineData("abc Shift+Left Shift+Left Control+X Home Control+V", "bca")]
    [InlineData("e\u0301👍🏽 Left Backspace", "👍🏽")]
    [InlineData("1234567890123", "1234567890")]
    [InlineData("abc Control+A Right Backspace", "ab")]
    [InlineData("a b c Backspace Control+A Backspace Control+Z Control+Z", "abc")]
    [InlineData("a b c Control+Z x Control+Z Control+Z", "")]
    [InlineData("ab Control+A c d Control+Z", "ab")]
    [InlineData("ab Control+A - Control+Z Control+Z Control+Z Control+Y Control+Shift+Z Control+Y", "-")]
    public void TheKeyboardWrites(string keys, string text)
    {
        var field = Field("field", 0);
        field.CharacterLimit = 10;
        // "one two three" has 13 characters, more than the limit of 10; zero means no limit.
        if (keys.Contains("three")) field.CharacterLimit = 0;
        string told = "";
        field.ValueChanged.Add(value => told = value);
        field.TakeFocus();
        Keys(keys);
        Assert.Equal(text, field.Value);
        Assert.Equal(text, told);
    }

    [Fact]
    public void TabAndClicksMoveTheFocusAndReturnSubmits()
    {
        TextField first = Field("first", 100), second = Field("second", 0);
        string sent = "";
        second.Submitted.Add(value => sent = value);
        first.TakeFocus();
        Keys("a Tab");
        // Tab gets a second frame before "b" is typed, so that "b" lands in the second field.
        Frames(1);
        Keys("b Return");
        Assert.Equal(("a", "b", "b"), (first.Value, second.Value, sent));
        // From the last field Tab goes round to the first.
        Keys("Tab");
        Frames(1);
        Assert.True(first.IsFocused);
        ScriptedInput.Click(new System.Numerics.Vector2(10, 10));
        Keys("c");
        Assert.Equal("a", first.Value);
    }

    [Theory]
    [InlineData("Escape", 1)]
    [InlineData("a Escape", 0)]
    public void EscapeIsMeantForTheScreenWhileNothingIsWritten(string keys, int left)
    {
        int heard = 0;
        void Hear(KeyPress key) => heard++;
        Focus.KeyLeft += Hear;
        var field = Field("field", 0);
        field.TakeFocus();
        Keys(keys);
        // The event is static, so the handler is taken off before the assertion can throw.
        Focus.KeyLeft -= Hear;
        Assert.Equal((left, false), (heard, field.IsFocused));
    }

    [Fact]
    public void APasswordIsNeitherShownNorCopied()
    {
        var field = Field("field", 0);
        field.IsPassword = true;
        field.TakeFocus();
        // A known text shows that Control+C left the clipboard alone.
        Clipboard.Text = "before";
        Keys("secret Control+A Control+C");
        Assert.Equal("••••••", field.Label.Value);
        Assert.Equal("before", Clipboard.Text);
    }

    [Fact]
    public void AListenerThatFailsStopsNoOtherInput()
    {
        var field = Field("field", 0);
        field.Submitted.Add(_ => throw new InvalidOperationException("A listener's own mistake."));
        field.TakeFocus();
        // Return makes the listener throw; "b" must still arrive.
        Keys("a Return b");
        Frames(1);
        Assert.Equal("ab", field.Value);
    }
}
