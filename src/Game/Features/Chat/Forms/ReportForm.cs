/*
 * Collects the reasons and a short text for a report on a player, and hands them to ChatManager.
 * Build creates one check box for each entry of s_Reasons in the same order, so a box's position
 * determines the number that is sent. OnOpen takes the reported player from a ReportFormParam and
 * clears what the previous report left in the controls. ReportOnClick requires at least one
 * reason, while the text may stay empty.
 */
namespace Vantry.Game;

/// <summary>Reports another player's message or name. The server writes it into its log.</summary>
public sealed class ReportForm : UGuiForm
{
    private const int c_MaxTextLength = 40;

    // The server identifies the reasons by their numbers, from 1.
    private static readonly string[] s_Reasons =
    [
        "UI/Report/RudeWords",
        "UI/Report/NeverStops",
        "UI/Report/BadName",
        "UI/Report/AlwaysSelling",
        "UI/Report/OtherReason",
    ];

    /// <summary>
    /// The box at index 0 stands for reason 1. Changing the order of s_Reasons would therefore
    /// change the meaning of the numbers.
    /// </summary>
    private readonly List<Check> reportReason = [];
    private Text userName = null!;
    private Text userID = null!;
    private Text textCount = null!;
    private InputField reportInputField = null!;
    /// <summary>
    /// Keeps the field from being null if the form is opened without a ReportFormParam.
    /// </summary>
    private ReportFormParam _param = new(0, "", "");

    protected override UINode Build()
    {
        var reasons = Ui.Grid(262, 40);
        foreach (string reason in s_Reasons)
        {
            reportReason.Add(reasons.Add(new Check(Texts.Get(reason)).Named($"reason{reportReason.Count + 1}")));
        }

        reportInputField = new InputField(Texts.Get("UI/Report/TellMore")) { CharacterLimit = c_MaxTextLength };
        reportInputField.Changed += RefreshTextCount;
        return AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Report/Title"),
                    640,
                    640,
                    Ui.Column(
                        Ui.CardRow(
                            76,
                            Ui.Text("", Role.Body).As(out userName).Flexible(),
                            Ui.Text("", Role.Soft, 1).As(out userID).Sized(190, 34)
                        ),
                        reasons,
                        reportInputField.Named(nameof(reportInputField)).Sized(0, 64),
                        Ui.Text("", Role.Tiny, 1).As(out textCount).Sized(0, 26),
                        Ui.Button(Texts.Get("UI/Report/Title"), Theme.Stop, ReportOnClick).Named("BtnReport").Sized(0, 72)
                    ),
                    Close
                )
                .FitHeight(400)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        _param = userData as ReportFormParam ?? _param;
        userName.Value = Markup.Escape(_param.Name);
        userID.Value = $"{_param.UID}";
        reportReason.ForEach(static box => box.SetSilently(false));
        reportInputField.Value = "";
        // Sets the counter to 0/40 without relying on the input field to report a change, as its
        // text may have been empty already.
        RefreshTextCount("");
    }

    private void RefreshTextCount(string text) => textCount.Value = $"{text.Length}/{c_MaxTextLength}";

    private void ReportOnClick()
    {
        // Turns the boxes into reason numbers: with the first and third ticked, the result is 1
        // and 3.
        int[] reasons = [.. Enumerable.Range(1, reportReason.Count).Where(i => reportReason[i - 1].IsOn)];
        if (reasons.Length == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/ChooseReason"));
            return;
        }

        // Close is passed on as a callback, so the click itself doesn't close the form. Missing
        // report content is sent as an empty string.
        ChatManager.Instance.C_REPORT(reasons, _param.ReportContent ?? "", reportInputField.Value, _param.UID, Close);
    }
}
