namespace Vantry.Game;

/// <summary>Chooses a number with a slider, and with two buttons that change it by one.</summary>
public sealed class AmountPicker : UINode
{
    private readonly Slider m_Slider = new() { WholeNumbers = true };
    private readonly FaceButton m_BtnSubtract;
    private readonly FaceButton m_BtnAdd;
    private int m_Most;
    private int m_Least;

    public AmountPicker() : base(nameof(AmountPicker))
    {
        Add(Ui.Row(Ui.Button("−", Theme.Calm, () => m_Slider.Reading--).Sized(64, 52).As(out m_BtnSubtract), m_Slider.Named("Slider").Growing(),
            Ui.Button("+", Theme.Calm, () => m_Slider.Reading++).Sized(64, 52).As(out m_BtnAdd)).Over());
        Preferred = SizeDelta = new Vector2(0, 60);
        m_Slider.Changed += _ => Tell();
    }

    /// <summary>Raised after each change, and also when <see cref="Set"/> is called.</summary>
    public event Action<int>? Changed;

    public int Count => m_Most < 1 ? m_Least : (int)m_Slider.Reading + 1;

    /// <param name="most">The highest number. With 1 or less there is nothing to choose.</param>
    /// <param name="count">The number at the beginning, limited by the highest one.</param>
    /// <param name="least">The result if the highest number is 0.</param>
    public void Set(int most, int count, int least = 0)
    {
        m_Most = most;
        m_Least = least;
        m_Slider.MaxValue = most - 1;
        m_Slider.SetSilently(count - 1);
        Tell();
    }

    private void Tell()
    {
        m_BtnSubtract.IsEnabled = m_Most > 1 && Count > 1;
        m_BtnAdd.IsEnabled = Count < m_Most;
        Changed?.Invoke(Count);
    }
}
