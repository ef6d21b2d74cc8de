/** PowerShell. What to show comes as JSON through its input; the answer is JSON in UTF-8, written as Base64. */
export const WINDOWS_SCRIPT = `
$ErrorActionPreference = 'Stop'
$ProgressPreference = 'SilentlyContinue'
$request = $input | Out-String | ConvertFrom-Json
Add-Type -AssemblyName System.Windows.Forms, System.Drawing
[Windows.Forms.Application]::EnableVisualStyles()

function Get-FileDialog {
  if ($request.kind -eq 'folder') {
    return New-Object Windows.Forms.FolderBrowserDialog -Property @{
      Description = $request.title; SelectedPath = $request.folder; ShowNewFolderButton = $true
    }
  }
  $type = if ($request.kind -eq 'save') { 'SaveFileDialog' } else { 'OpenFileDialog' }
  $dialog = New-Object "Windows.Forms.$type" -Property @{
    Title = $request.title; InitialDirectory = $request.folder; FileName = $request.name
  }
  $dialog.Filter = @($request.filters | ForEach-Object {
    $patterns = @($_.extensions | ForEach-Object { "*.$_" }) -join ';'
    "$($_.name.Replace('|', ' '))|$patterns"
  }) -join '|'
  if ($request.isMultiple) { $dialog.Multiselect = $true }
  return $dialog
}

function Select-Files {
  $dialog = Get-FileDialog
  $front = New-Object Windows.Forms.Form -Property @{ TopMost = $true }
  if ($dialog.ShowDialog($front) -ne 'OK') { return }
  if ($request.kind -eq 'folder') { $dialog.SelectedPath } else { $dialog.FileNames }
}

function Select-Button {
  $form = New-Object Windows.Forms.Form -Property @{
    Text = $request.title; TopMost = $true; AutoSize = $true; AutoSizeMode = 'GrowAndShrink'
    FormBorderStyle = 'FixedDialog'; StartPosition = 'CenterScreen'; MaximizeBox = $false; MinimizeBox = $false
    KeyPreview = $true
  }
  $rows = New-Object Windows.Forms.FlowLayoutPanel -Property @{
    FlowDirection = 'TopDown'; AutoSize = $true; Padding = 12
  }
  $text = New-Object Windows.Forms.Label -Property @{
    Text = $request.text; AutoSize = $true; UseMnemonic = $false; Padding = 8
    MaximumSize = New-Object Drawing.Size 520, 0
  }
  $line = New-Object Windows.Forms.FlowLayoutPanel -Property @{ AutoSize = $true }
  $labels = @(if ($request.buttons.Count -gt 0) { $request.buttons } else { 'OK' })
  for ($index = 0; $index -lt $labels.Count; $index++) {
    $button = New-Object Windows.Forms.Button -Property @{
      Text = $labels[$index].Replace('&', '&&'); Tag = $index; AutoSize = $true
    }
    $button.Add_Click({ $form.Tag = $this.Tag; $form.Close() })
    $line.Controls.Add($button)
    if ($index -eq $request.defaultId) { $form.AcceptButton = $button; $form.ActiveControl = $button }
  }
  $form.Add_KeyDown({ if ($_.KeyCode -eq 'Escape') { $form.Close() } })
  $rows.Controls.AddRange(@($text, $line))
  $form.Controls.Add($rows)
  [void]$form.ShowDialog()
  $form.Tag
}

$answer = @(if ($request.kind) { Select-Files } else { Select-Button })
$json = ConvertTo-Json -InputObject $answer -Compress
[Convert]::ToBase64String([Text.Encoding]::UTF8.GetBytes($json))
`;
